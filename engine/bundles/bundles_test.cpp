/*
 * Checks bundles from the packed bytes to the lookup by name. Each test writes files into a
 * temporary folder of its own, mostly with `BundleWriter`, and opens them through `Assets`.
 * Between them they cover plain lookups, which bundle wins when several have a name, the exchange
 * of newer content, and files that are cut short or altered.
 */
#include <gtest/gtest.h>

#include "engine/bundles/assets.h"
#include "engine/bundles/bundle_writer.h"
#include "engine/render/sprite.h"
#include "engine/render/texture.h"
#include "engine/storage/files.h"
#include "test_support/log_recorder.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

// The page needs 8 × 4 × 4 = 128 bytes to pass the size check. Its even pixels and the 5000 equal
// letters are stored compressed, while the empty view is stored as it is, so reading them takes
// both ways through `Bundle::Read`.
std::string SampleBundle() {
    BundleWriter writer;
    const std::string pixels(8 * 4 * 4, '\x40');
    const uint32_t page = writer.AddPicture(8, 4, pixels);
    writer.AddSprite({"leaf", page, {0, 0, 0.5f, 1}, {100, 50}, {0, 0, 1, 1}, {}});
    writer.AddData("views", "Popup", std::string(5000, 'v'));
    writer.AddData("views", "Empty", "");
    return writer.Finish();
}

TEST(BundlesTest, WhatWasPackedIsFoundByName) {
    const TempFolder folder;
    WriteFile(folder.path / "b", SampleBundle());
    Assets assets;
    ASSERT_TRUE(assets.Open(folder.path / "b"));
    const Sprite* leaf = assets.FindSprite("leaf");
    ASSERT_NE(leaf, nullptr);
    EXPECT_EQ(leaf->size, (Vec2{100, 50}));
    EXPECT_EQ(leaf->texture->load(), std::string(8 * 4 * 4, '\x40'));
    EXPECT_EQ(assets.FindData("views", "Popup")->size(), 5000u);
    // An empty text is still found; only a missing one gives null.
    EXPECT_TRUE(assets.FindData("views", "Empty")->empty());
    EXPECT_EQ(assets.Names("views"), (std::vector<std::string>{"Empty", "Popup"}));
    // Three ways to miss: an unknown name, a known name under another kind, and a sprite's name
    // asked for as a sound.
    EXPECT_EQ(assets.FindSprite("root"), nullptr);
    EXPECT_EQ(assets.FindData("levels", "Popup"), nullptr);
    EXPECT_EQ(assets.FindSound("leaf"), nullptr);
}

TEST(BundlesTest, ALaterBundleAddsNamesAndChangesNone) {
    const TempFolder folder;
    WriteFile(folder.path / "first", SampleBundle());
    BundleWriter writer;
    // Four letters are exactly one pixel.
    const uint32_t page = writer.AddPicture(1, 1, "rgba");
    // "leaf" is there again with another size, so it would show if the later bundle won; "root" is
    // new.
    for (const char* name : {"leaf", "root"})
        writer.AddSprite({name, page, {0, 0, 1, 1}, {7, 7}, {0, 0, 1, 1}, {}});
    writer.AddData("views", "Popup", "other");
    writer.AddData("views", "Late", "late");
    WriteFile(folder.path / "second", writer.Finish());

    Assets assets;
    ASSERT_TRUE(assets.Open(folder.path / "first"));
    const Sprite* leaf = assets.FindSprite("leaf");
    const std::string* popup = assets.FindData("views", "Popup");
    // This miss must not be remembered, since the same name has to be found once the second bundle
    // is open.
    EXPECT_EQ(assets.FindData("views", "Late"), nullptr);
    ASSERT_TRUE(assets.Open(folder.path / "second"));
    // The pointers are compared, not just the contents: what was handed out before must stay where
    // it is.
    EXPECT_EQ(assets.FindSprite("leaf"), leaf);
    EXPECT_EQ(leaf->size, (Vec2{100, 50}));
    EXPECT_EQ(assets.FindData("views", "Popup"), popup);
    EXPECT_EQ(assets.FindSprite("root")->texture->load(), "rgba");
    EXPECT_EQ(*assets.FindData("views", "Late"), "late");
}

TEST(BundlesTest, NewerContentReplacesAllButWhatTheStartNeeds) {
    const TempFolder folder;
    // Every view has the name of its file as its text, so a lookup tells which bundle has won.
    const auto write = [&](const std::string& file, std::initializer_list<const char*> views) {
        BundleWriter writer;
        for (const char* view : views) writer.AddData("views", view, file);
        WriteFile(folder.path / file, writer.Finish());
    };
    write("resources", {"Start"});
    write("EmbeddedAssetBundles/views", {"Popup", "Old"});
    write("newer", {"Start", "Popup", "New"});
    write("newest", {"Popup"});

    Assets assets;
    ASSERT_TRUE(assets.OpenPacked(folder.path));
    // Lists the winners in the order of the views' names, which come sorted.
    const auto all = [&] {
        std::string found;
        for (const std::string& name : assets.Names("views")) found += *assets.FindData("views", name) + " ";
        return found;
    };
    const std::string own = "EmbeddedAssetBundles/views";
    const std::string* popup = assets.FindData("views", "Popup");
    // A file that is missing doesn't keep the others from being used.
    assets.UseNewer({folder.path / "newer", folder.path / "missing"});
    // In order: New, Old, Popup, Start. "Start" stays with "resources" although the newer bundle
    // has it too.
    EXPECT_EQ(all(), "newer " + own + " newer resources ");
    EXPECT_EQ(assets.FindOwnData("views", "Popup"), popup);
    // The new set replaces the former one as a whole: "New" is gone, and "Popup" comes from
    // "newest".
    assets.UseNewer({folder.path / "newest"});
    EXPECT_EQ(all(), own + " newest resources ");
    EXPECT_FALSE(assets.Has("New"));
    // With no newer files the game's own content is back, at the same address as in the beginning.
    assets.UseNewer({});
    EXPECT_EQ(assets.FindData("views", "Popup"), popup);
    EXPECT_EQ(*popup, own);
}

TEST(BundlesTest, ADamagedFileSaysSoAndHarmsNothing) {
    const TempFolder folder;
    const std::string whole = SampleBundle();
    // Length 0 is an empty file, 7 is shorter than the head of 12 bytes, and the longer ones lose
    // part of the list or of the pieces. Each must give exactly one error that names the file.
    for (size_t length = 0; length < whole.size(); length += 7) {
        const LogRecorder log;
        WriteFile(folder.path / "cut", whole.substr(0, length));
        EXPECT_FALSE(Assets().Open(folder.path / "cut")) << length;
        EXPECT_EQ(log.Count(LogType::Error, "cut"), 1);
    }
    // One byte after the other is wrong: it may be refused or read, never crash.
    const LogRecorder log;
    for (size_t i = 0; i < whole.size(); ++i) {
        std::string damaged = whole;
        damaged[i] = static_cast<char>(damaged[i] ^ 0xff);
        WriteFile(folder.path / "damaged", damaged);
        Assets assets;
        if (!assets.Open(folder.path / "damaged")) continue;
        // Damage within a piece may show only when it is unpacked, so opening alone would not test
        // it.
        if (const Sprite* leaf = assets.FindSprite("leaf")) leaf->texture->load();
        assets.FindData("views", "Popup");
    }
    EXPECT_FALSE(Assets().Open(folder.path / "nothing"));
}

}  // namespace
}  // namespace vantrel
