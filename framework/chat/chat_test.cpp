/*
 * Tests the chat from its list of recycled views up to a whole room, on scenes built from short
 * JSON layouts. The fixture's ScreenServices turns the layouts into views and supplies frames,
 * input and content. Show creates a view, Type enters text, and Seen reads the visible messages
 * back as one string to compare. Focus and loading take effect some frames after they are asked
 * for, so the frame counts are part of what is checked.
 */
#include <gtest/gtest.h>

#include "framework/chat/base_chat_controller.h"
#include "framework/chat/chat_infinite_scroll_view.h"
#include "framework/chat/chat_service.h"
#include "framework/chat/components.h"
#include "framework/core/debugger.h"
#include "test_support/screen_services.h"

namespace vantrel {
namespace {

/// Shows what it was given, without any art.
class PlainMessageView : public BaseChatMessageView {
public:
    std::string theme;

    void SetMassage(const std::string& userName, const std::string& message, bool isUserOwnMessage,
                    const std::string& messageTime) override {
        // A message of one's own reads "Aiko (me): hello 9:00", another's "Aiko: hello 9:00". Seen
        // returns these texts as they are.
        _messageText->SetText(userName + (isUserOwnMessage ? " (me): " : ": ") + message + " " + messageTime);
        // The filter test looks for this very colour on the filter bar, where FilterUser copies
        // it.
        MessageColor = {0.5f, 0, 0, 1};
    }
    void UpdateTheme(const std::string& newTheme) override { theme = newTheme; }

private:
    // The description lets a layout name the class. `_messageText` belongs to the base, so no
    // member is listed here.
    BOOST_DESCRIBE_CLASS(PlainMessageView, (BaseChatMessageView), (), (), ())
};

class ChatTest : public testing::Test {
protected:
    // The component may sit on an inactive object: "full" starts inactive, and its MobileChatView
    // is found all the same. The result is used unchecked, so the layout must contain a T.
    template <class T>
    T& Show(const std::string& view) {
        return *game.views.Create(game.scene, view, nullptr)->GetBelow<T>();
    }
    // The frame lets the views react to the text. A "\n" at the end submits it.
    void Type(const std::string& text) {
        game.input.TextEntered(text);
        game.Frames(1);
    }
    /// What is seen in the full-screen chat, from top to bottom.
    static std::string Seen(const MobileChatView& chat) {
        std::string texts;
        for (const auto& child : chat.ContentRect().Children()) {
            // IsActiveSelf leaves out the inactive template, yet counts messages whose parents are
            // hidden, as they are before the chat is shown.
            if (child->IsActiveSelf()) texts += child->Get<BaseChatMessageView>()->Text() + "|";
        }
        return texts;
    }

    // Inside a layout a reference names an object, and "." means the object it stands on. Several
    // references may share one: "field" is both input field and label, and "content" is both
    // `_contentParentTransform` and `_scrollRect`.
    ScreenServices game{
        {{"Scroll", R"({"size": [400, 100], "ScrollArea": {"_content": "list"},
             "ChatInfiniteScrollView": {"_scroll": "."},
             "children": [{"name": "list", "at": "fill bottom", "pivot": [0.5, 0], "size": [0, 10], "children": [
                 {"name": "row", "at": "fill top", "pivot": [0.5, 1], "size": [0, 10], "PlainMessageView": {"_messageText": "."},
                  "Label": {}, "active": false}]}]})"},
         {"Chat", R"({"BaseChatView": {"_inputText": "field", "_inputField": "field", "_sendBtn": "send",
                 "_massagesContent": "send", "_baseChatMessageTemplate": "message", "_fullScreenChatView": "full",
                 "_emojiAssetName": "Faces"},
             "children": [{"name": "field", "Label": {}, "InputField": {}}, {"name": "send", "Button": {}},
                 {"name": "full", "active": false, "MobileChatView": {"_contentParentTransform": "content",
                      "_scrollRect": "content", "_contentRect": "list", "_fullScreenMessageTemplate": "message",
                      "_fullScreenBgImage": "back", "_inputField": "draft", "_inputText": "draft", "_closeButton": "close",
                      "_filterActiveGroup": "filter", "_filteredUserNameText": "filter"},
                  "children": [{"name": "back", "Image": {}}, {"name": "draft", "Label": {}, "InputField": {}},
                      {"name": "close", "Button": {}}, {"name": "filter", "Label": {}, "active": false},
                      {"name": "content", "size": [400, 400], "ScrollArea": {"_content": "list"}, "children": [{"name": "list", "size": [400, 400],
                           "children": [{"name": "message", "active": false, "size": [400, 40],
                               "PlainMessageView": {"_messageText": "."}, "Label": {}}]}]}]}]})"},
         {"Warmer", "{}"}},
        {AddChatComponents, [](std::vector<const ComponentClass*>& classes) {
             // The layouts name PlainMessageView, so it has to be registered along with the chat's
             // own classes.
             classes.push_back(&ClassOf<PlainMessageView>());
         }}};
};

// Four views serve eleven items. Item i lands in view i % 4, so item 10 is in view 2, and
// scrolling refills just the views whose item changes.
TEST_F(ChatTest, AListOfManyMessagesNeedsFewViews) {
    auto& list = Show<ChatInfiniteScrollView>("Scroll");
    SceneObject& row = *list.Content().Find("row");
    std::vector<Ref<BaseChatMessageView>> views;
    for (int i = 0; i < 4; ++i) views.push_back(*row.Copy(&list.Content()).Get<BaseChatMessageView>());
    list.SetViews(views);
    std::string filled;
    // Heights differ, so the place of an item depends on all items above it and not on its number
    // alone.
    list.OnHeight = [](int item) { return item % 2 == 0 ? 30 : 40; };
    list.OnFill = [&](int item, int view) {
        filled += std::to_string(item) + "in" + std::to_string(view) + " ";
    };
    const auto top = [&](size_t view) { return views[view]->Object().Rect()->AnchoredPosition().y; };

    list.InitData(0);
    // An empty list still has its margins, 10 above and 10 below.
    EXPECT_EQ(list.ContentRect().Size().y, 20);
    list.InitData(2);
    // That is 10 + 30 + 2 + 40 + 10: the margins, both items and the gap between them.
    EXPECT_EQ(list.ContentRect().Size().y, 92);
    EXPECT_EQ(top(0), -10);
    EXPECT_EQ(top(1), -42);
    EXPECT_EQ(views[1]->Object().Rect()->Size().y, 40);
    EXPECT_FALSE(views[2]->Object().IsActive());
    EXPECT_EQ(filled, "0in0 1in1 ");

    filled.clear();
    list.ApplyDataTo(11);
    // Eleven items are 420 high with gaps and margins, and the window shows 100, from 320 down.
    // Items 8, 9 and 10 are in sight; item 7, which ends at 304, takes the view left over.
    EXPECT_EQ(filled, "7in3 8in0 9in1 10in2 ") << "it begins at its end";
    EXPECT_TRUE(views[2]->Object().IsActive());
    EXPECT_EQ(top(2), -(10 + 5 * 70 + 10 * 2));

    const auto scrollTo = [&](float position) {
        filled.clear();
        list.Object().Get<ScrollArea>()->SetNormalizedPosition({0, position});
        game.Frames(1);
        return filled;
    };
    // The list can scroll by 420 - 100 = 320, so at 0.2 from the bottom the window runs from 256
    // to 356. Item 6 spans 232 to 262 and comes into sight, while item 10 starts at 380 and gives
    // up its view.
    EXPECT_EQ(scrollTo(0.2f), "6in2 ");
    EXPECT_EQ(scrollTo(1), "0in0 1in1 2in2 3in3 ") << "however fast it was";
    EXPECT_EQ(scrollTo(1), "");
    list.ScrollToBottom();
    // No frame passes here: ScrollToBottom has filled the views by the time it returns.
    EXPECT_EQ(filled, "7in3 8in0 9in1 10in2 ");
}

TEST_F(ChatTest, TheFullScreenChatShowsAllOrOneWriter) {
    auto& chat = Show<MobileChatView>("Chat");
    std::string sent;
    chat.Init([&](const std::string& text) { sent += text + "|"; }, nullptr);
    const auto say = [&](int32_t user, const std::string& text, bool isFirst = false) {
        const auto message = std::make_shared<const BaseChatMessageData>(
            BaseChatMessageData{.UserId = user, .Message = text, .UserName = user == 1 ? "Aiko" : "Ben"});
        chat.CreateNewMessage(message, "9:00", isFirst);
        return message;
    };
    const auto hello = say(1, "hello");
    say(2, "hi");
    say(2, "old", true);
    EXPECT_EQ(Seen(chat), "Ben: old 9:00|Aiko: hello 9:00|Ben: hi 9:00|");
    EXPECT_TRUE(chat.TryGetMessageRect(hello));
    // The key is the pointer, so a copy with equal content counts as another message.
    EXPECT_FALSE(chat.TryGetMessageRect(std::make_shared<const BaseChatMessageData>(*hello)));

    const auto* bar = chat.Object().Find("filter")->Get<Label>();
    chat.FilterUser(1);
    say(2, "psst");
    EXPECT_EQ(Seen(chat), "Aiko: hello 9:00|");
    EXPECT_EQ(bar->Text(), "Aiko");
    EXPECT_EQ(bar->GetColor(), (Color{0.5f, 0, 0, 1}));
    // Writer 3 has said nothing. All messages hide, and the bar keeps its old name, because
    // FilterUser writes it when it meets a matching message.
    chat.FilterUser(3);
    EXPECT_EQ(Seen(chat), "");
    EXPECT_EQ(bar->Text(), "Aiko");
    chat.UnFilterUser();
    EXPECT_FALSE(bar->Object().IsActiveSelf());
    // Ben has three messages by now: "old", "hi" and "psst", which came in while the filter was
    // on.
    chat.RemoveMessagesFromUser(2);
    game.Frames(1);
    EXPECT_EQ(Seen(chat), "Aiko: hello 9:00|");
    chat.ChangeMessagesTheme("night");
    EXPECT_EQ(chat.ContentRect().Children().back()->Get<PlainMessageView>()->theme, "night");

    auto& draft = *chat.Object().Find("draft")->Get<InputField>();
    chat.Show("I was");
    game.Frames(4);
    chat.Show("");
    EXPECT_FALSE(draft.IsEditing());
    game.Frames(1);
    EXPECT_TRUE(draft.IsEditing()) << "the second call starts nothing anew";
    Type(" here\n");
    EXPECT_EQ(sent, "I was here|");
    EXPECT_EQ(draft.Text(), "");
    game.Frames(1);
    EXPECT_TRUE(draft.IsEditing());
    chat.Object().Find("close")->Get<Button>()->Click();
    EXPECT_FALSE(chat.Object().IsActive());
}

TEST_F(ChatTest, EmojiComeFromTheContent) {
    BundleWriter bundle;
    bundle.AddData("emoji", "Usual", R"({"!": "bang"})");
    WriteFile(game.folder.path / "emoji", bundle.Finish());
    game.content.Open(game.folder.path / "emoji");
    // Settings stay in `game.assets` from one call to the next, so the case without a file has to
    // come first. Each call builds a new resolver and service to read them afresh.
    const auto load = [&](const std::string& config) {
        if (!config.empty()) game.assets.data["config/production/ChatConfig"] = config;
        ConfigResolver configs{game.assets, game.preferences};
        ChatService chats;
        chats.Init(game.services, configs);
        std::string answer = "none";
        chats.LoadEmojiAsset("Faces", [&](const ResultOf<EmojiAsset>& result) {
            answer = result.Success() ? result.Data->at("!") : result.Messages()[0];
        });
        game.Frames(2);
        chats.Dispose();
        return answer;
    };
    EXPECT_EQ(load(""), "The configuration file is missing.");
    EXPECT_EQ(load(R"({"IsEnabled": false})"), "The chat service is disabled.");
    // The name in the settings wins over the "Faces" that was asked for. With "{}" the request
    // stands, and the bundle holds no asset of that name.
    EXPECT_EQ(load(R"({"_emojiAssetName": "Usual"})"), "bang");
    EXPECT_NE(load("{}"), "bang");

    game.assets.data["config/production/ChatConfig"] = R"({"_emojiLookupCacheAsset": "Warmer"})";
    game.services.Inject<IChatService>(std::make_shared<ChatService>());
    auto& bundles = *game.services.Resolve<AssetBundlesService>();
    // Two notices must lead to one warming view: it is the scene's single root after a frame, and
    // gone three frames later.
    bundles.OnServiceInitialized.Raise();
    bundles.OnServiceInitialized.Raise();
    game.Frames(1);
    EXPECT_EQ(game.scene.Roots().size(), 1u);
    game.Frames(3);
    EXPECT_TRUE(game.scene.Roots().empty());
}

// Writes down what the controller passes on, in order and with a "|" after each, so that a message
// sent twice would show.
struct Room : BaseChatController {
    Room() { DefaultAssetName = "Chat"; }
    void InitRoomChat(const EmojiAsset& emojiAsset) override { told += emojiAsset ? "emoji|" : "letters|"; }
    void OnSendBtnClicked(const std::string& message) override { told += message + "|"; }
    std::string told;
};

TEST_F(ChatTest, ARoomOpensWithoutEmojiToo) {
    game.assets.data["config/production/ChatConfig"] = R"({"IsEnabled": false})";
    game.services.Inject<IChatService>(std::make_shared<ChatService>());
    std::string errors;
    const Subscription log =
        Debugger::OnErrorReceived.Add([&](auto, std::string_view details, auto) { errors += details; });
    const auto room = game.Factory().Create<Room>();
    room->Initialize();
    game.Frames(3);
    // The failed load does not keep the room shut: InitRoomChat is still called, with a null
    // asset.
    EXPECT_EQ(room->told, "letters|");
    EXPECT_NE(errors.find("The chat service is disabled."), std::string::npos);

    auto& field = *room->View()->Object().Find("field")->Get<InputField>();
    field.SetText("button");
    room->View()->Object().Find("send")->Get<Button>()->Click();
    field.SetText("key");
    Type("\n");
    EXPECT_EQ(room->told, "letters|button|key|");
    EXPECT_EQ(field.Text(), "");

    field.SetText("so");
    field.Focus();
    // Focus on the room's field opens the full-screen chat with "so". Its draft gets the focus
    // five updates after opening, and the eight frames have to cover both.
    game.Frames(8);
    const MobileChatView& full = *room->View()->FullScreenChat();
    EXPECT_TRUE(full.IsShown());
    Type("on\n");
    EXPECT_EQ(room->told, "letters|button|key|soon|") << "once, whoever hears the key";
    // After sending, the draft is focused again in a later update, and "later" must not be typed
    // before that.
    game.Frames(1);
    Type("later");
    full.Object().Find("close")->Get<Button>()->Click();
    EXPECT_EQ(field.Text(), "later") << "what was not sent goes on here";
    room->Dispose();
    game.Frames(1);
    // The field still holds "later", so a listener that outlived Dispose would add it to `told`.
    Type("\n");
    EXPECT_EQ(room->told, "letters|button|key|soon|");
}

}  // namespace
}  // namespace vantrel
