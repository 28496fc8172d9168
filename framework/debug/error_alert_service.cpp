#include "framework/debug/error_alert_service.h"

#include <ctime>

#include "engine/animation/tweens.h"
#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "framework/controllers/controller_factory.h"
#include "framework/flow/mono_service.h"

namespace vantrel {

void ErrorAlertPopup::OnStart() {
    const auto onClick = [this](const Ref<ExtendedButton>& button, std::function<void()> action) {
        _clicks.push_back(button->AddListener(std::move(action)));
    };
    onClick(_miniButton, [this] { Open(); });
    onClick(_closeButton, [this] { Close(); });
    onClick(_clearButton, [this] { Clear(); });
    onClick(_nextButton, [this] { Display(_currentErrorIndex + 1); });
    onClick(_previousButton, [this] { Display(_currentErrorIndex - 1); });
    onClick(_copyButton, [this] { Engine().device->SetClipboard(_message->Text()); });
}

void ErrorAlertPopup::AddError(ErrorData error) {
    _errors.push_back(std::move(error));
    _miniButtonCounter->SetText(std::to_string(_errors.size()));
    _tweens.KillAllTweens();
    _miniButton->Object().SetActive(true);
    _miniButtonCanvasGroup->SetAlpha(0);
    _tweens.Register(Engine().tweens->Fade(*_miniButtonCanvasGroup, 1, 1)->SetLoops(2));
    UpdateArrows();
}

void ErrorAlertPopup::Open() {
    if (_errors.empty() || _errorsPanel->IsActiveSelf()) return;
    _errorsPanel->SetActive(true);
    Display(static_cast<int>(_errors.size()) - 1);
}

void ErrorAlertPopup::Close() {
    _errorsPanel->SetActive(false);
    Engine().input->Debounce(GetScene());  // the game goes on below it
}

void ErrorAlertPopup::Clear() {
    _errors.clear();
    _currentErrorIndex = 0;
    _tweens.KillAllTweens();
    _miniButton->Object().SetActive(false);
    Close();
}

void ErrorAlertPopup::Display(int index) {
    const int count = static_cast<int>(_errors.size());
    if (index < 0 || index >= count) return;
    _currentErrorIndex = index;
    const ErrorData& error = _errors[static_cast<size_t>(index)];
    _title->SetText(LoggerService::GetLogTypeName(error.LogType));
    const std::time_t seconds = std::chrono::system_clock::to_time_t(
        std::chrono::time_point_cast<std::chrono::seconds>(error.TimeStamp));
    std::tm parts{};
    char time[16];
    _timeStamp->SetText(
        std::string(time, std::strftime(time, sizeof time, "%I:%M:%S", localtime_r(&seconds, &parts))));
    _message->SetText(error.Message +
                      (error.Stacktrace.empty() ? "" : "\n\nStack trace:\n" + error.Stacktrace));
    _bugIndexText->SetText(std::to_string(index + 1) + " / " + std::to_string(count));
    UpdateArrows();
}

void ErrorAlertPopup::UpdateArrows() {
    _nextButton->Object().SetActive(_currentErrorIndex + 1 < static_cast<int>(_errors.size()));
    _previousButton->Object().SetActive(_currentErrorIndex > 0);
}

void ErrorAlertService::Initialize() {
    _errorAlertPopup =
        GetService<ControllerFactory>()->CreateView<ErrorAlertPopup>(Config().ResourceRelativePath);
    if (!_errorAlertPopup) return;
    _errorAlertPopup->Object().KeepAcrossScenes();
    const auto show = [this](const LoggerService::LogInfo& entry, const LoggerService::History&) {
        const UtcTime now = GetService<MonoService>()->GetClock().UtcNow();
        if (_errorAlertPopup)
            _errorAlertPopup->AddError(
                {entry.message + "\n" + entry.metaData, entry.stackTrace, entry.type, now});
    };
    auto* logger = GetService<LoggerService>();
    Listen(logger->OnLogExceptionReceivedEvent, show);
    Listen(logger->OnLogErrorReceivedEvent, show);
}

void ErrorAlertService::Dispose() {
    if (_errorAlertPopup) _errorAlertPopup->DestroyView();
    ConfiguredService::Dispose();
}

}  // namespace vantrel
