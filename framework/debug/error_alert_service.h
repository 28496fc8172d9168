#pragma once

#include <string>
#include <vector>

#include "engine/base/clock.h"
#include "engine/render/draw_groups.h"
#include "engine/text/label.h"
#include "framework/log/logger_service.h"
#include "framework/ui/base_view.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

struct ErrorAlertConfig : BaseServiceConfig {
    std::string ResourceRelativePath = "ErrorAlertPopup";  ///< the view file
};
BOOST_DESCRIBE_STRUCT(ErrorAlertConfig, (BaseServiceConfig), (ResourceRelativePath))

struct ErrorData {
    std::string Message, Stacktrace;
    vantrel::LogType LogType = LogType::Error;
    UtcTime TimeStamp{};
};

/// A small button in a corner that counts the errors of this run, and a panel that shows them one by one.
class ErrorAlertPopup : public BaseView {
public:
    void OnStart() override;
    void AddError(ErrorData error);

private:
    void Open();
    void Close();
    void Clear();
    /// Shows an error. Nothing happens where there is no such one.
    void Display(int index);
    void UpdateArrows();

    Ref<ExtendedButton> _miniButton;
    Ref<Label> _miniButtonCounter;
    Ref<CanvasGroup> _miniButtonCanvasGroup;
    Ref<SceneObject> _errorsPanel;
    Ref<ExtendedButton> _clearButton, _closeButton, _nextButton, _previousButton, _copyButton;
    Ref<Label> _timeStamp, _title, _message, _bugIndexText;
    int _currentErrorIndex = 0;
    std::vector<ErrorData> _errors;
    Subscriptions _clicks;

    BOOST_DESCRIBE_CLASS(ErrorAlertPopup, (BaseView), (), (),
                         (_miniButton, _miniButtonCounter, _miniButtonCanvasGroup, _errorsPanel, _clearButton,
                          _closeButton, _nextButton, _previousButton, _copyButton, _timeStamp, _title,
                          _message, _bugIndexText))
};

/// Shows testers each error as soon as it is logged.
class ErrorAlertService : public ConfiguredService<ErrorAlertConfig> {
public:
    void Dispose() override;

protected:
    void Initialize() override;

private:
    Ref<ErrorAlertPopup> _errorAlertPopup;
};

}  // namespace vantrel
