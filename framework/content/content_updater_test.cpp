#include <gtest/gtest.h>

#include <mutex>

#include "engine/base/hash.h"
#include "engine/bundles/assets.h"
#include "engine/bundles/bundle_writer.h"
#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/ui/components.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_files.h"
#include "framework/analytics/analytics_events.h"
#include "framework/content/asset_bundle_names.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/content/background_download_asset_bundles_service.h"
#include "framework/content/bundle_manifest.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/net/http_service.h"
#include "test_support/core_services.h"
#include "test_support/log_recorder.h"
#include "test_support/small_server.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

using States = messages::BundleModel;

/// What became of which bundle.
struct BundleEvents : IAnalyticsService {
    explicit BundleEvents(std::string& told) : _told(told) {}
    void Emit(EventName name, EventCategory category, Value::Map properties) override {
        _told += std::string(name == EventName::load_bundle ? "load" : "download") + " " +
                 std::string(Value(std::move(properties)).Find("bundle_name")->Text()) +
                 (category == EventCategory::intent      ? "? "
                  : category == EventCategory::completed ? ". "
                                                         : "! ");
    }
    void Emit(std::string, EventCategory, Value::Map) override {}
    void SetProvider(std::shared_ptr<IAnalyticsProvider>) override {}
    std::string& _told;
};

/// Asked late: while the program begins, not all records are known.
const std::string& Format() {
    static const std::string format = SchemaHash(ComponentRegistry());
    return format;
}

constexpr char Tile[] = R"({"TileView":{},"children":[{"name":"icon"}]})";

/// A bundle of levels with the view of a tile, and the manifest that names it.
struct Levels {
    explicit Levels(const std::string& text, States::States state = States::Cached,
                    const std::string& tile = Tile, const std::string& format = Format()) {
        BundleWriter writer;
        BundleManifest content;
        writer.AddData("levels", "lvl_1", text);
        writer.AddData("views", "Tile", tile);
        file = writer.Finish();
        bundle = GetHashedName("levels", ContentHash(file));
        (*content.Model().mutable_assetsmap())["lvl_1"] = bundle;
        (*content.Model().mutable_bundlenamesmap())["levels"] = bundle;
        auto& model = (*content.Model().mutable_bundlesmap())[bundle];
        model.set_bundlename(bundle);
        model.set_state(state);
        hash = format + "-" + ContentHash(text + tile);
        content.Model().set_hash(hash);
        manifest = content.Encode();
    }
    std::string file, bundle, hash, manifest;
};

/// One start of the game after the other, on the same device.
class ContentUpdaterTest : public testing::Test {
protected:
    ContentUpdaterTest() {
        Install(own, 1);
        Start();  // the first one asks for nothing
        EXPECT_EQ(asked, 0);
        Publish(newer);
    }

    /// Puts a game with this content in the place of the one before.
    void Install(const Levels& levels, int buildId) {
        std::filesystem::remove_all(folder.path / "content");
        WriteFile(folder.path / "content/EmbeddedAssetBundles" / levels.bundle, levels.file);
        BundleWriter resources;
        resources.AddData("manifest", "Embedded", levels.manifest);
        resources.AddData("manifest", "EmbeddedVersion", R"({"BuildId":)" + std::to_string(buildId) + "}");
        WriteFile(folder.path / "content/resources", resources.Finish());
    }
    void Publish(const Levels& levels, int buildId = 4) {
        const std::lock_guard guard(lock);
        publishedId = buildId;
        published = levels;
        served = levels.manifest;
    }
    std::filesystem::path Brought() const { return folder.path / "data/AssetBundles" / published.bundle; }
    /// Ends the program. Otherwise the next start is one inside of it, as after a long break.
    void Quit() {
        views.reset();
        assets.reset();
    }

    /// What the first level is, or "?" when it can't be loaded.
    std::string Start(const std::string& address = {}) {
        if (!assets) {
            assets.emplace();
            assets->OpenPacked(folder.path / "content");
            views.emplace(*assets, classes);
        }
        CoreServices core;
        HttpClient client;
        Preferences preferences(folder.path / "data/preferences.json");
        Scene scene{Engine{.clock = &core.clock, .assets = &*assets, .preferences = &preferences}};
        const Device device({folder.path / "data", folder.path / "content"}, {});
        core.assets.data["config/Common/AssetBundlesConfig"] = R"({"Independent":[)" + independent + "]}";
        core.assets.data["config/Common/BackgroundDownloadBundles"] = R"({"Bundles":[)" + later + "]}";
        core.assets.data["config/production/HTTPServiceConfig"] =
            R"({"RequestConfig":{"TimeoutMS":)" + std::to_string(timeoutMs) + "}}";
        core.services.Inject<HTTPService>(std::make_shared<HTTPService>(client));
        core.services.Inject<IAnalyticsService>(std::make_shared<BundleEvents>(told));
        core.services.Inject<ABTestingService>(std::make_shared<ABTestingService>(preferences))
            .InitFlags({{"download_bundle_bi_event", true}});
        auto& content = core.services.Inject<AssetBundlesService>(std::make_shared<AssetBundlesService>(
            *assets, *views, scene, device, address.empty() ? server.url : address, takesOlder));
        auto& background = core.services.Inject<BackgroundDownloadAssetBundlesService>(
            std::make_shared<BackgroundDownloadAssetBundlesService>());
        std::string found;
        content.InitializeManifest();
        const auto load = [&] {
            content.LoadText("levels", "lvl_1", "", [&](const auto& text) {
                found = text.Success() ? *text.Data : "?";
                isHeldUp = false;
            });
        };
        load();
        const std::string before = preferences.GetText("CachedManifestVersion");
        const auto step = [&] {
            client.Wait(1);
            client.Poll();
            // However busy the machine is, the game has patience for what is on its way.
            core.Step(isHeldUp || isLaterAwaited ? 0.1f : 0);
        };
        while (found.empty() || client.IsBusy()) step();
        while (isNewsAwaited && preferences.GetText("CachedManifestVersion") == before) step();
        if (isLaterAwaited) {
            background.StartBackgroundDownload();
            while (!content.IsBundleCached(published.bundle)) step();
            for (const std::string first = found; found == first;) {
                load();
                step();
            }
        }
        if (isPlayed) {
            content.StartConfirming();
            core.Step(6);
        }
        preferences.SaveNow();
        const std::filesystem::path kept = folder.path / "data/preferences.json";
        const auto left = ReadFile(kept);
        core.services.DisposeAllServices();
        if (isBroken) WriteFile(kept, *left);  // as if it had never come to an end
        return found;
    }

    std::string Answer(const std::string& request) {
        const std::lock_guard guard(lock);
        ++asked;
        const std::string path = request.substr(4, request.find(' ', 4) - 4);
        const auto found = [](const std::string& body) { return "200 OK\r\n\r\n" + body; };
        if (path == "/AssetBundles/Android/1000000/ManifestVersion-_" + Format() + "-production.json")
            return found(R"({"ManifestHash":")" + published.hash + R"(","BuildId":)" +
                         std::to_string(publishedId) + R"(,"Ref":"a"})");
        if (path == "/AssetBundles/Android/1.0.0/BundleManifest_1000000~" + published.hash + ".bytes") {
            std::this_thread::sleep_for(std::chrono::milliseconds(manifestMs));
            return found(served);
        }
        if (path != "/AssetBundles/Android/1.0.0/" + published.bundle) return "404 Not Found\r\n\r\n";
        while (isHeldUp) std::this_thread::yield();
        return found(cuts > 0 && cuts-- ? published.file.substr(9) : published.file);
    }

    const Levels own{"1"}, newer{"2"};
    TempFolder folder;
    ComponentRegistry classes;
    std::optional<Assets> assets;
    std::optional<ViewFiles> views;
    std::mutex lock;
    Levels published = own;
    std::string served;  ///< as the newer manifest
    int publishedId = 4, timeoutMs = 20000, manifestMs = 0;
    std::atomic<int> asked = 0, cuts = 0;  ///< so many of the next bundles arrive damaged
    std::atomic<bool> isHeldUp = false;
    bool takesOlder = false, isNewsAwaited = false, isLaterAwaited = false, isBroken = false,
         isPlayed = false;
    std::string later = R"({"Name":"levels"})", independent, told;
    SmallServer server{[this](const std::string& request) { return Answer(request); }};
};

TEST_F(ContentUpdaterTest, NewerContentComesAndStays) {
    EXPECT_EQ(Start(), "2");
    EXPECT_EQ(asked, 3);
    EXPECT_EQ(told, "download levels? download levels. load levels? load levels. ");
    Quit();
    EXPECT_EQ(Start(), "2");
    EXPECT_EQ(asked, 4);  // there is nothing newer
    // Without a new program as well, and back again.
    Publish(Levels("3"));
    EXPECT_EQ(Start(), "3");
    Publish(own);
    EXPECT_EQ(Start(), "1");
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path / "data/AssetBundles"), {}), 3);
    Start();
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path / "data/AssetBundles"), {}), 1);
}

TEST_F(ContentUpdaterTest, ContentThatIsOlderThanTheGameIsNeverUsed) {
    EXPECT_EQ(Start(), "2");
    Quit();
    // An update of the game. Its server has nothing new yet, or can't be reached.
    Install(Levels("3"), 5);
    for (const char* address : {"https://127.0.0.1:1", ""}) {
        EXPECT_EQ(Start(address), "3");
        EXPECT_FALSE(std::filesystem::exists(Brought()));
        Quit();
    }
    takesOlder = true;
    EXPECT_EQ(Start(), "2") << "somebody wants to see what was published";
    Quit();
    takesOlder = false;
    EXPECT_EQ(Start("https://127.0.0.1:1"), "3");
    Publish(newer, 6);
    EXPECT_EQ(Start(), "2") << "who publishes it again wants it back";
}

TEST_F(ContentUpdaterTest, ContentForAnotherGameIsNeverUsed) {
    EXPECT_EQ(Start(), "2");
    Quit();
    Publish(Levels("3", States::Cached, "{}", "another"));
    EXPECT_EQ(Start(), "2");
    Quit();
    // An update of the game with other components. What the last one brought is newer, but not for this one.
    classes.Add(AddUiComponents);
    Publish(newer, 9);
    EXPECT_EQ(Start("https://127.0.0.1:1"), "1");
    EXPECT_EQ(Start(), "1");
}

TEST_F(ContentUpdaterTest, AManifestMayTakeItsTime) {
    timeoutMs = 1500;
    manifestMs = 2000;
    EXPECT_EQ(Start(), "2");
}

TEST_F(ContentUpdaterTest, DamagedContentIsBroughtAgain) {
    const LogRecorder log;
    EXPECT_EQ(Start(), "2");
    for (const size_t place : {size_t{0}, newer.file.size() - 1}) {
        Quit();
        std::string damaged = newer.file;
        damaged[place] = static_cast<char>(damaged[place] ^ 1);
        WriteFile(Brought(), damaged);
        cuts = 2;
        told.clear();
        EXPECT_EQ(Start(), "1");
        EXPECT_NE(told.find("load levels? load levels! "), std::string::npos) << told;
        EXPECT_FALSE(std::filesystem::exists(Brought()));
        cuts = 1;
        EXPECT_EQ(Start(), "2") << "it is asked for once more";
    }
}

TEST_F(ContentUpdaterTest, IncompleteContentIsNotUsed) {
    const LogRecorder log;
    cuts = 2;
    EXPECT_EQ(Start(), "1");
    BundleManifest hostile = BundleManifest::DeSerializeBundleManifest(newer.manifest).Data;
    WriteFile(folder.path / "victim", "precious");
    hostile.Model().mutable_bundlesmap()->at(newer.bundle).add_directdependencies("../../victim");
    BundleManifest another = BundleManifest::DeSerializeBundleManifest(newer.manifest).Data;
    another.Model().set_hash(own.hash);
    for (const std::string& wrong : {std::string("\xff"), another.Encode(), hostile.Encode(),
                                     newer.manifest + std::string(BundleManifest::MaxBytes, '\0')}) {
        served = wrong;
        EXPECT_EQ(Start(), "1");
    }
    EXPECT_FALSE(std::filesystem::exists(Brought()));
    EXPECT_TRUE(std::filesystem::exists(folder.path / "victim"));
    served = newer.manifest;
    // Without HTTPS, the content could have been changed on its way.
    EXPECT_EQ(Start("http://storage.example"), "1");
}

TEST_F(ContentUpdaterTest, BundlesThatHaveArrivedAreNotLoadedAgain) {
    const LogRecorder log;
    BundleManifest manifest = BundleManifest::DeSerializeBundleManifest(newer.manifest).Data;
    auto& art = (*manifest.Model().mutable_bundlesmap())["art~1"];
    art.set_bundlename("art~1");
    art.set_state(States::Cached);
    served = manifest.Encode();
    EXPECT_EQ(Start(), "1") << "the pictures have not come yet";
    EXPECT_EQ(asked, 4);
    Quit();
    independent = R"("levels")";
    EXPECT_EQ(Start(), "2") << "levels need no pictures of their own";
    EXPECT_EQ(asked, 7);
}

TEST_F(ContentUpdaterTest, ContentThatCrashesTheGameIsGivenUp) {
    const LogRecorder log;
    isBroken = isPlayed = true;
    for (int i = 0; i < 5; ++i) {
        EXPECT_EQ(Start(), "2") << "whoever could play has ended the game";
        Quit();
    }
    isPlayed = false;
    for (const char* found : {"2", "2", "2", "1", "1"}) {
        EXPECT_EQ(Start(), found);
        Quit();
    }
    Publish(Levels("3"));
    EXPECT_EQ(Start(), "3");
}

TEST_F(ContentUpdaterTest, ANewerViewNeedsWhatCodeMayLookFor) {
    const LogRecorder log;
    for (const auto& [tile, isUsed] :
         {std::pair(R"({"TileView":{},"children":[{"name":"leaf","children":[{"name":"icon"}]}]})", true),
          std::pair(R"({"TileView":{},"children":[{"name":"leaf"}]})", false),
          std::pair(R"({"children":[{"name":"icon"}]})", false), std::pair("[]", false)}) {
        Publish(Levels("3", States::Cached, tile));
        EXPECT_EQ(Start(), "3");
        EXPECT_EQ(*assets->FindData("views", "Tile"), isUsed ? tile : Tile);
    }
}

TEST_F(ContentUpdaterTest, SlowContentCountsFromTheNextStart) {
    isHeldUp = isNewsAwaited = true;  // until the game has given up waiting
    EXPECT_EQ(Start(), "1");
    isNewsAwaited = false;
    EXPECT_EQ(Start(), "2");
}

TEST_F(ContentUpdaterTest, SomeContentMayComeLater) {
    Publish(Levels("3", States::RequireDownload));
    EXPECT_EQ(Start(), "1");
    isLaterAwaited = true;
    EXPECT_EQ(Start(), "3");
    isLaterAwaited = false;
    Publish(Levels("4", States::RequireDownload));
    EXPECT_EQ(Start(), "3") << "the last ones serve until the next ones are here";
    Quit();
    EXPECT_EQ(Start(), "3");
    isLaterAwaited = true;
    later = R"({"Name":"lvl_1","DataType":0})";  // whatever that asset needs
    EXPECT_EQ(Start(), "4");
    isLaterAwaited = false;
    Publish(Levels("5", States::RequireDownload));
    EXPECT_EQ(Start(), "4");
    isLaterAwaited = true;
    later = "";  // this game does not know that levels may come later
    EXPECT_EQ(Start(), "5");
    isLaterAwaited = false;
    Publish(Levels("no level"));
    const LogRecorder log;
    EXPECT_EQ(Start(), "1");  // what makes no sense does not count
}

TEST_F(ContentUpdaterTest, WhereANewerTextMakesNoSenseTheOwnOneServes) {
    Start();
    const LogRecorder log;
    CoreServices core;
    Scene scene{Engine{.clock = &core.clock, .assets = &*assets}};
    const Device device({"", folder.path / "content"}, {});
    core.assets.data["config/Common/AssetBundlesConfig"] = "{}";
    auto& content = core.services.Inject<AssetBundlesService>(
        std::make_shared<AssetBundlesService>(*assets, *views, scene, device));
    assets->UseNewer({Brought()});
    content.InitializeManifest();
    std::string offered;
    content.LoadText(
        "levels", "lvl_1", "",
        [&](const std::string& text, std::string*) {
            offered += text;
            return text == "1";
        },
        [&](const Result& result) { offered += result.Success() ? "!" : "?"; });
    for (int frame = 0; frame < 3; ++frame) core.Step(0.1f);
    EXPECT_EQ(offered, "21!");
    core.services.DisposeAllServices();
}

TEST(AssetBundleRulesTest, SayWhichBundleMayNeedWhich) {
    AssetBundleRules rules;
    const auto may = [&](const char* bundle, const char* needed) {
        return rules.IsDependencyValid(bundle, needed);
    };
    EXPECT_TRUE(may("ui", "UI"));
    EXPECT_TRUE(may("ui_lobby", "ui"));
    EXPECT_FALSE(may("uilobby", "ui"));
    EXPECT_FALSE(may("ui", "ui_lobby"));
    rules._allowedDependOnBundles = {"Art"};
    rules._allowedDependOnBundlePrefixes = {"common"};
    rules._prefixAndIndexRules = {{"level_", "levelart_", true}};
    rules._prefixAndWordRules = {{"event", "rewards"}};
    rules._directDependencies = {{"zoo", {"zebra"}}};
    rules._groupCommonRelationsRules.emplace_back();
    const struct {
        const char *bundle, *needed;
        bool isValid;
    } cases[] = {{"ui", "art", true},
                 {"ui", "common_2", true},
                 {"level_12", "levelart_12", true},
                 {"level_12", "levelart_13", false},
                 {"level_7", "levelart_07", false},
                 {"level_", "levelart_", false},
                 {"events", "Rewards", true},
                 {"zoo", "zebra", true},
                 {"zebra", "zoo", false},
                 {"XXXX_spring2024season^levels", "XXXX_spring2024season^common", true},
                 {"XXXX_autumn2024season^levels", "XXXX_spring2024season^common", false},
                 {"XXXX_spring2024season^common", "XXXX_spring2024season^common^b", false}};
    for (const auto& [bundle, needed, isValid] : cases) EXPECT_EQ(may(bundle, needed), isValid) << bundle;
}

TEST(AssetBundlesUtilsTest, NameBundlesAfterTheirFolders) {
    const LogRecorder log;
    for (const auto& [path, name] :
         {std::pair("Assets/AssetBundles/UI/bg.png", "ui"),
          std::pair("Assets/AssetBundles/UI/Lobby/bg.png", "ui_lobby"),
          std::pair("Assets/AssetBundles/UI/Lobby/Icons/x.png", "ui_lobby"),
          std::pair("Assets/AssetBundles/My_UI/bg.png", ""), std::pair("Assets/AssetBundles/bg.png", ""),
          std::pair("Assets/Other/UI/bg.png", "")}) {
        std::string found;
        EXPECT_EQ(AssetBundlesUtils::TryParseAssetBundleName(path, found), *name != '\0');
        EXPECT_EQ(found, name);
    }
}

}  // namespace
}  // namespace vantrel
