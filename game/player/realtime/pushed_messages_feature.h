#pragma once

#include "engine/text/label.h"
#include "framework/core/feature_resolver.h"
#include "framework/popups/popup_controller.h"
#include "game/ground/debug/tester_commands.h"

namespace vantrel {

struct PushedMessage {
    std::string title, text;
};
BOOST_DESCRIBE_STRUCT(PushedMessage, (), (title, text))

/// Shows what the server has to say to those who play at that moment. It waits until they are in the lobby.
class PushedMessagesFeature : public BaseFeature, public ITesterCommands {
public:
    std::vector<TesterCommand> Commands() override;

protected:
    void Initialize() override;

private:
    void Show(const PushedMessage& message) const;

    Subscription _messages;
};

class FBNotificationPopupView : public BasePopupView {
public:
    Ref<Label> titleTxt, descTxt;

    BOOST_DESCRIBE_CLASS(FBNotificationPopupView, (BasePopupView), (titleTxt, descTxt), (), ())
};

/// A title and a text in the server's own words.
class FBNotificationPopupController : public BasePopupController<FBNotificationPopupView> {
public:
    FBNotificationPopupController(std::string title, std::string desc)
        : _title(std::move(title)), _description(std::move(desc)) {
        DefaultAssetName = "FBNotificationPopup";
        MayComeAgain = true;
    }

protected:
    void OnViewLoaded() override;

private:
    const std::string _title, _description;
};

}  // namespace vantrel
