#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "content/packer/asset_hash.h"
#include "content/packer/packer.h"
#include "engine/base/log.h"
#include "engine/bundles/assets.h"
#include "engine/records/json.h"
#include "engine/render/sprite.h"
#include "engine/storage/files.h"
#include "engine/video/video_reader.h"
#include "framework/content/bundle_manifest.h"
#include "game/level/difficulty/difficulty_records.h"
#include "test_support/small_server.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

using testing::AllOf;
using testing::HasSubstr;

std::string Drawing(int width, int height, const std::string& more = {}) {
    const std::string size =
        " width=\"" + std::to_string(width) + "\" height=\"" + std::to_string(height) + "\"";
    return "<svg xmlns=\"http://www.w3.org/2000/svg\"" + size + more + "><rect x=\"10\"" + size +
           " fill=\"#f00\"/></svg>";
}

class PackerTest : public testing::Test {
protected:
    PackerTest() { Add("bundles.json", R"({"resources": ["art", "views"], "more": ["texts", "levels"]})"); }

    void Add(const std::string& file, const std::string& text) {
        WriteFile(folder.path / "content" / file, text);
    }
    void Pack(const std::string& output = "packed") {
        Packer(folder.path / "content", folder.path / "cache", 7).Pack(folder.path / output);
    }
    std::string Fault() {
        try {
            Pack();
        } catch (const std::exception& failure) {
            return failure.what();
        }
        return "none";
    }

    TempFolder folder;
};

TEST_F(PackerTest, TheGameFindsWhatWasPacked) {
    Add("art/ui/leaf.svg", Drawing(40, 20));
    Add("art/ui/frame.svg", Drawing(60, 60, " data-border=\"1 2 3 4\" data-scale=\"0.5\""));
    Add("art/ui/strip.svg", Drawing(2040, 9));
    Add("views/Popup.json", "{ \"b\": 1,\n \"a\": [ 2 ] }");
    Add("texts/lobby.json", "{}");
    Add("texts/lobby_tablet.json", "{}");
    Pack();

    Assets assets;
    ASSERT_TRUE(assets.Open(folder.path / "packed/resources"));
    const Sprite* leaf = assets.FindSprite("leaf");
    ASSERT_TRUE(leaf);
    EXPECT_EQ(leaf->size, (Vec2{40, 20}));
    EXPECT_EQ(leaf->visible.min, (Vec2{0.25f, 0}));  // ten empty units on the left are cut off
    EXPECT_EQ(assets.FindSprite("frame")->borderMax, (Vec2{3, 4}));
    EXPECT_TRUE(assets.FindSprite("strip"));
    EXPECT_EQ(*assets.FindData("views", "Popup"), R"({"b":1,"a":[2]})");

    const ResultOf<BundleManifest> manifest =
        BundleManifest::DeSerializeBundleManifest(*assets.FindData("manifest", "Embedded"));
    ASSERT_TRUE(manifest.Success());
    EXPECT_EQ(manifest.Data.GetVariant("lobby", {"_tablet"}), "lobby_tablet");
    EXPECT_FALSE(assets.FindData("texts", "lobby"));
    const std::string bundle = manifest.Data.GetContainingBundle("lobby").Data;
    EXPECT_EQ(GetNameWithoutHash(bundle), "more");
    ASSERT_TRUE(assets.Open(folder.path / "packed/EmbeddedAssetBundles" / bundle));
    EXPECT_TRUE(assets.FindData("texts", "lobby"));
}

TEST_F(PackerTest, VideosAreDrawnFromTexts) {
    Add("art/ui/leaf.svg", Drawing(20, 20));
    Add("videos/fall.json", R"({"size":[64,32],"length":1,"framesPerSecond":10,
                                "layers":[{"art":"ui/leaf","at":[10,16],"drift":[40,0]}]})");
    Pack();
    const std::string file = ReadFile(folder.path / "packed/videos/fall.ogv").value_or("");
    const SmallServer server([&file](const std::string& request) { return FileAnswer(request, file); });
    const std::atomic<bool> isCancelled = false;
    VideoReader video(server.url, isCancelled);
    ASSERT_EQ(video.Fault(), "");
    EXPECT_EQ(video.Facts().Length(), 1);
    for (const auto& [frame, place] : {std::pair(0, 15), std::pair(9, 51)}) {
        video.GoTo(frame);
        const std::string pixel = video.Pixels({place, 16}, {1, 1}, {1, 1}, PixelFormat::Rgba);
        EXPECT_GT(static_cast<uint8_t>(pixel[0]), 200) << "the leaf is red";
    }
}

TEST_F(PackerTest, AServerHandsOutWhatWasPublished) {
    Add("config/ClientConfig.json", R"({"_uniqueID":"fix/rack"})");
    Add("config/Common/AssetBundlesConfig.json", R"({"AssetBundlesVersion":"7"})");
    Add("config/Common/BackgroundDownloadBundles.json", R"({"Bundles":[{"Name":"more"}]})");
    Add("bundles.json", R"({"resources": ["views/start"], "views": ["views"], "more": ["texts"]})");
    Add("views/start/First.json", "{}");
    Add("views/Popup.json", R"({"text":"lobby"})");
    Add("texts/lobby.json", "{}");
    const auto publish = [&](const std::string& ref, int buildId = 100, const std::string& format = "f") {
        Packer(folder.path / "content", folder.path / "cache", buildId)
            .Publish(folder.path / "server", {format, "qa", ref});
        const std::string name = "ManifestVersion-fix_rack_" + format + "-qa.json";
        BundlesManifestVersion version;
        EXPECT_TRUE(FromJson(*ReadFile(folder.path / "server/AssetBundles/Android/1000000" / name), version));
        return version;
    };
    EXPECT_THAT(Fault(), HasSubstr("Popup in views may need nothing in more"));
    Add("config/Common/AssetBundlesConfig.json",
        R"({"AssetBundlesVersion":"7","Rules":{"_allowedDependOnBundles":["more"]}})");
    const BundlesManifestVersion first = publish("a");
    const std::filesystem::path bundles = folder.path / "server/AssetBundles/Android/7";
    for (const auto& file : std::filesystem::directory_iterator(bundles))
        std::filesystem::resize_file(file, file.file_size() - 1);  // publishing mends it
    const BundlesManifestVersion same = publish("b");
    EXPECT_EQ(same, first);
    EXPECT_EQ(same.Ref, "b");
    EXPECT_EQ(first.BuildId, 100);
    Add("texts/lobby.json", R"({"a":1})");
    const BundlesManifestVersion second = publish("c");
    EXPECT_NE(second, first) << "also within a second";
    EXPECT_THROW(publish("with a clock that is slow", 99), std::runtime_error);
    EXPECT_EQ(publish("d", 200, "g").BuildId, 200) << "other games have theirs beside it";

    for (const auto& file : std::filesystem::recursive_directory_iterator(folder.path / "server")) {
        const auto all = std::filesystem::perms::others_read;
        EXPECT_EQ(file.status().permissions() & all, all) << file.path() << ": a web server can't read it";
    }
    for (const auto& [version, lobby] : {std::pair(first, "{}"), std::pair(second, R"({"a":1})")}) {
        const auto manifest = BundleManifest::DeSerializeBundleManifest(
            *ReadFile(bundles / ("BundleManifest_1000000~" + version.ManifestHash + ".bytes")));
        ASSERT_TRUE(manifest.Success());
        const std::string views = manifest.Data.GetBundleName("views"),
                          more = manifest.Data.GetBundleName("more");
        EXPECT_EQ(manifest.Data.GetAllDependencies(views), (std::vector{more, views}));
        EXPECT_TRUE(manifest.Data.IsDeferred(more));
        EXPECT_FALSE(manifest.Data.IsDeferred(views));
        // The game needs it to start, so a server can't replace it.
        EXPECT_FALSE(manifest.Data.AssetExists("First"));
        Assets assets;
        ASSERT_TRUE(assets.Open(bundles / more));
        EXPECT_EQ(*assets.FindData("texts", "lobby"), lobby);
    }
}

/// Or a game that goes back to former texts would still get those that were published in between.
TEST_F(PackerTest, AGameIsAsNewAsItsBuildWhateverItsContentWas) {
    Add("bundles.json", R"({"more": ["texts"]})");
    for (const auto& [text, buildId] :
         {std::pair("{}", 5), std::pair(R"({"a":1})", 9), std::pair("{}", 12)}) {
        Add("texts/lobby.json", text);
        Packer(folder.path / "content", folder.path / "cache", buildId).Pack(folder.path / "packed");
        Assets assets;
        ASSERT_TRUE(assets.Open(folder.path / "packed/resources"));
        BundlesManifestVersion version;
        EXPECT_TRUE(FromJson(*assets.FindData("manifest", "EmbeddedVersion"), version));
        EXPECT_EQ(version.BuildId, buildId);
    }
}

TEST_F(PackerTest, OnlyLevelsThatCanBeWonArePublished) {
    Add("bundles.json", R"({"more": ["levels"]})");
    Add("levels/lvl_3.json", R"({"BoardsList": [{"UniqueTiles": 1, "TilesList": [{"Id": 1}]}]})");
    EXPECT_EQ(Fault(), "none") << "its author needs the game to go on with it";
    try {
        Packer(folder.path / "content", folder.path / "cache").Publish(folder.path / "server", {});
        FAIL();
    } catch (const std::exception& failure) {
        EXPECT_THAT(failure.what(), AllOf(HasSubstr("lvl_3.json"), HasSubstr("multiple of 3")));
    }
}

TEST_F(PackerTest, ARoadWithAHoleIsNotPublished) {
    Add("bundles.json", R"({"more": ["levels"]})");
    const std::string level = R"({"boards": [{"icons": 1, "layers": [["ooo"]]}]})";
    for (const char* name : {"lvl_9", "lvl_11", "zz_lvl_1", "lvl_11_easy"})
        Add("levels/" + std::string(name) + ".json", level);
    try {
        Packer(folder.path / "content", folder.path / "cache").Publish(folder.path / "server", {});
        FAIL();
    } catch (const std::exception& failure) {
        EXPECT_THAT(failure.what(), HasSubstr("lvl_10.json is missing"));
    }
}

TEST_F(PackerTest, ASpreadsheetBecomesTheTablesOfTheDifficulty) {
    // A wanted share of 0.5 with bounds that are a twentieth apart, for the levels 10, 20 …
    std::string levels, effects;
    for (int level = 10; level <= 90; level += 10) levels += std::to_string(level) + "\\t";
    for (int bound = 0; bound < 13; ++bound) {
        levels += "\\n";
        for (int level = 0; level < 9; ++level) levels += std::to_string(0.2 + 0.05 * bound) + "\\t";
    }
    for (int cell = 0; cell < 11 * 13; ++cell) effects += cell % 13 == 4 || cell == 0 ? "3 " : "0 ";
    const auto add = [&](const std::string& more) {
        Add("config/DynamicDifficultyConfig.json", "{\"unlockLevel\": 8, \"DataParser\": \"" + levels + more +
                                                       "\", \"EffectDataParser\": \"" + effects + "\"}");
    };
    Add("bundles.json", R"({"resources": ["config"]})");
    add("");
    Pack();
    Assets assets;
    ASSERT_TRUE(assets.Open(folder.path / "packed/resources"));
    DynamicDifficultyConfig config;
    ASSERT_TRUE(FromJson(*assets.FindData("config", "DynamicDifficultyConfig"), config));
    EXPECT_EQ(config.unlockLevel, 8);
    ASSERT_EQ(config.levelWinRatios.size(), 9u);
    const LevelsWinRatio& last = config.levelWinRatios.back();
    EXPECT_EQ(last.level, 90);
    EXPECT_FLOAT_EQ(last.expected, 0.5f);
    ASSERT_EQ(last.skillConfigs.size(), 11u);
    const struct {
        size_t place;
        float from, to;
    } ranges[] = {
        {0, -10, -0.25f}, {4, -0.1f, -0.05f}, {5, -0.05f, 0.05f}, {6, 0.05f, 0.1f}, {10, 0.25f, 10}};
    for (const auto& [place, from, to] : ranges) {
        EXPECT_EQ(last.skillConfigs[place].skill, static_cast<int>(place) - 5);
        EXPECT_FLOAT_EQ(last.skillConfigs[place].DeviationRangeData().from, from);
        EXPECT_FLOAT_EQ(last.skillConfigs[place].DeviationRangeData().to, to);
    }
    ASSERT_EQ(config.skillEffects.size(), 11u);
    ASSERT_EQ(config.skillEffects[0].effectChances.size(), 2u);
    EXPECT_EQ(config.skillEffects[0].effectChances[0].effect, -6);
    EXPECT_EQ(config.skillEffects[10].effectChances.at(0).effect, -2);
    EXPECT_EQ(config.skillEffects[10].effectChances.at(0).chance, 3);

    add("0.5");
    EXPECT_THAT(Fault(), HasSubstr("127 cells"));
}

TEST_F(PackerTest, AnAssetsHashHoldsAllThatMayChangeIt) {
    Add("texts/a.json", "{}");
    Add("texts/a.json.meta", "x");
    const AssetHashGenerator hashes{folder.path / "content", "1000000", "1.0.0"};
    EXPECT_EQ(hashes.GenerateAssetHash("texts/a.json"), "073c871443c84af97f230a1376620967");
}

TEST_F(PackerTest, ABrokenSourceIsNamed) {
    const struct {
        std::string file, text, fault;
    } cases[] = {{"art/ui/a.svg", "<svg width=\"9\"", "XML"},
                 {"art/ui/a.svg", Drawing(90000, 9), "needs a smaller data-scale"},
                 {"art/ui/a.svg", Drawing(9, 9), "the drawing is empty"},
                 {"art/zoo/leaf.svg", Drawing(40, 20), "two pictures named leaf"},
                 {"videos/a.json", R"({"layers":[{"art":"ui/leaves"}]})", "no drawing ui/leaves"},
                 {"videos/a.json", R"({"length":1e9})", "a minute"},
                 {"views/A.json", "{ \"a\": }", "line 1, column 8"},
                 {"levels/lvl_1.json", "{\n\"bords\": []}", "levels have no \"bords\", line 2"},
                 {"bundles.json", "[", "bundles.json: "}};
    for (const auto& [file, text, fault] : cases) {
        Add("art/ui/leaf.svg", Drawing(40, 20));
        Add(file, text);
        EXPECT_THAT(Fault(), AllOf(HasSubstr(file), HasSubstr(fault)));
        std::filesystem::remove(folder.path / "content" / file);
    }
    Add("bundles.json", "{}");
    for (const char* file : {"AssetBundlesConfig.json", "BackgroundDownloadBundles.json"}) {
        const std::filesystem::path place = folder.path / "content/config/Common" / file;
        std::filesystem::create_directories(place);  // what is there and can't be read isn't left out
        EXPECT_THAT(Fault(), AllOf(HasSubstr(file), HasSubstr("can't be read")));
        std::filesystem::remove(place);
    }
}

TEST_F(PackerTest, ADamagedCacheIsNotDrawn) {
    Add("art/ui/leaf.svg", Drawing(40, 20));
    Pack();
    for (const auto& entry : std::filesystem::directory_iterator(folder.path / "cache")) {
        std::filesystem::resize_file(entry, std::filesystem::file_size(entry) - 1);
    }
    EXPECT_THAT(Fault(), HasSubstr("delete the folder"));
}

TEST_F(PackerTest, PackersThatShareACacheMakeTheSame) {
    for (int i = 0; i < 40; ++i) Add("art/ui/art_" + std::to_string(i) + ".svg", Drawing(200 + i, 200));
    for (int i = 0; i < 9; ++i) Add("texts/text_" + std::to_string(i) + ".json", "{}");
    std::atomic<int> complaints = 0;
    SetLogListener([&](const LogLine&) { ++complaints; });
    std::vector<std::thread> packers;
    for (int i = 0; i < 4; ++i) packers.emplace_back([this, i] { EXPECT_NO_THROW(Pack(std::to_string(i))); });
    for (std::thread& packer : packers) packer.join();
    SetLogListener({});
    EXPECT_EQ(complaints, 0);
    const auto first = ReadFile(folder.path / "0/resources");
    ASSERT_TRUE(first);
    for (const char* other : {"1", "2", "3"})
        EXPECT_TRUE(first == ReadFile(folder.path / other / "resources"));
}

}  // namespace
}  // namespace vantrel
