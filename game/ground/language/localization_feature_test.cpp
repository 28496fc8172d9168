#include "game/ground/language/localization_feature.h"

#include <gtest/gtest.h>

#include "framework/platform/localization_service.h"
#include "framework/platform/vocabulary.h"
#include "test_support/core_services.h"

namespace vantrel {
namespace {

TEST(LocalizationFeatureTest, SavedChoicesKeepTheirMeaning) {
    const std::pair<const char*, int> numbers[] = {{"AA", 0},  {"BUG", 15}, {"BG", 23},
                                                   {"EN", 39}, {"FR", 49},  {"ZU", 187}};
    for (const auto& [language, number] : numbers) {
        EXPECT_EQ(LocalizationFeature::NumberOf(language), number);
        EXPECT_EQ(LocalizationFeature::LanguageOf(number), language);
    }
    for (const int number : {-1, 188}) EXPECT_EQ(LocalizationFeature::LanguageOf(number), "");
}

TEST(LocalizationFeatureTest, TakesTheLanguageOfTheDevice) {
    const std::pair<const char*, const char*> locales[] = {
        {"de_DE.UTF-8", "DE"}, {"de", "DE"}, {"en_GB", "EN"}, {"C.UTF-8", "EN"},
        {"POSIX", "EN"},       {"", "EN"},   {"xx_XX", "EN"}};
    for (const auto& [locale, language] : locales)
        EXPECT_EQ(LocalizationFeature::DeviceLanguage(locale), language) << locale;
}

TEST(LocalizationFeatureTest, TheNextStartSpeaksTheChosenLanguage) {
    CoreServices core;
    core.assets.data["config/Common/LocalizationConfig"] =
        R"({"VocabularyInfos":[["EN","English"],["DE","German"]]})";
    auto& texts =
        core.services.Inject<LocalizationService>(std::make_shared<LocalizationService>(core.preferences));
    for (const char* chosen : {"DE", "EN"}) {
        for (const bool isChosenNow : {true, false}) {
            for (const char* language : {"EN", "DE"}) texts.SetTexts(language, {});
            FeatureResolver features;
            features.Init(core.services, core.configs);
            auto& feature =
                features.Inject<LocalizationFeature>(std::make_shared<LocalizationFeature>(core.preferences));
            features.InitFeatures();
            if (isChosenNow) feature.SetLanguage(chosen);
            EXPECT_EQ(feature.Language(), chosen);
            EXPECT_EQ(texts.SelectedLanguage(), chosen);
        }
    }
}

}  // namespace
}  // namespace vantrel
