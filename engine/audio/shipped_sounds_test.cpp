#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <span>

#include "engine/audio/audio_clip.h"
#include "engine/bundles/assets.h"

namespace vantrel {
namespace {

/// Of the loudest twentieth of a second, in decibels below the loudest possible.
double Loudness(const std::vector<int16_t>& samples, size_t window) {
    double sum = 0, loudest = 1;
    for (size_t i = 0; i < samples.size(); ++i) {
        sum += double(samples[i]) * samples[i];
        if (i >= window) sum -= double(samples[i - window]) * samples[i - window];
        loudest = std::max(loudest, sum);
    }
    return 10 * std::log10(loudest / static_cast<double>(window) / 32768 / 32768);
}

int Loudest(std::span<const int16_t> samples) {
    int loudest = 0;
    for (const int16_t sample : samples) loudest = std::max(loudest, std::abs(int(sample)));
    return loudest;
}

TEST(ShippedSoundsTest, AreNeitherTooLoudNorTooQuietAndEndSoftly) {
    Assets assets;
    ASSERT_TRUE(assets.OpenPacked("packed"));
    const std::vector<std::string> names = assets.Names("sounds");
    EXPECT_GT(names.size(), 20u);
    for (const std::string& name : names) {
        SCOPED_TRACE(name);
        const AudioClip& clip = *assets.FindSound(name);
        const std::vector<int16_t> samples = clip.Decode();
        const size_t frame = static_cast<size_t>(clip.Channels());
        const double loudness = Loudness(samples, frame * 2205);
        EXPECT_GT(loudness, -30);
        EXPECT_LT(loudness, -6);
        EXPECT_LT(Loudest(samples), 32000) << "it is cut off at the top";
        EXPECT_GT(Loudest(std::span(samples).first(std::min(samples.size(), frame * 8820))), 500)
            << "it starts late";
        if (clip.Length() > 30) continue;  // a loop goes on
        EXPECT_LE(clip.Length(), 6);
        EXPECT_LT(Loudest(std::span(samples).last(frame * 44)), 200) << "it ends with a click";
    }
}

}  // namespace
}  // namespace vantrel
