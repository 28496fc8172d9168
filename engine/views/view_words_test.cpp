#include "engine/views/view_words.h"

#include <gtest/gtest.h>

#include "engine/records/lined_text.h"
#include "engine/scene/component.h"
#include "engine/views/component_registry.h"

namespace vantrel {
namespace {

class Lamp : public Component {
    int _light = 0;
    BOOST_DESCRIBE_CLASS(Lamp, (Component), (), (), (_light))
};

TEST(ViewWordsTest, MistakesThatTheGameWouldIgnoreAreFoundWithTheirLine) {
    ComponentRegistry classes;
    classes.Add([](auto& list) { list.push_back(&ClassOf<Lamp>()); });
    const LinedText frame(R"({"defaults": {"ink": 1}, "children": [{"slot": "body"}, {"if": "lit"}],
                              "Lamp": {"_light": "$light"}})");
    const auto textOf = [&](std::string_view name) { return name == "Frame" ? &frame.Content() : nullptr; };
    const struct {
        std::string text, slips;
    } cases[] = {
        {R"({"at": "top left", "size": [1, "$x"], "scale": 2, "active": false, "Lamp": {}})", ""},
        {R"({"use": "Frame", "light": 3, "lit": true, "body": [{"z": 1}], "set": {"a": {"at": "fill", "margin": [1, 2, 3, 4]}}})",
         ""},
        {"{\"children\": [{}], \"set\": {\"a\": {\n\"pivot\": [0.5, 0]}}}", "2 pivot "},
        {"{\n\"at\": \"topp\",\n\"position\": \"0, -10\"}", "2 at 3 position "},
        {"{\"use\": \"Frame\",\n\"lihgt\": 3,\n\"body\": [\n{\"lable\": 1}]}", "2 lihgt 4 lable "},
        {"{\"children\": [{},\n{\"Lapm\": {}}], \"set\": {\"a\": {\n\"Lamp\": {\"_lihgt\": 1}, \"use\": "
         "\"b\"}}}",
         "2 Lapm 3 _lihgt 3 use "},
        {"{\"size\": [3, -1],\n\"Lamp\": {\"_light\": []}}", "1 size 2 _light "},
        {"{\"defaults\": {\"list\": [],\n\"frameSize\": [-9, 9]},\n\"position\": 7}",
         "2 frameSize 3 position "},
    };
    for (const auto& [text, slips] : cases) {
        const LinedText view(text);
        std::string found;
        for (const ViewSlip& slip : FindViewSlips(view.Content(), classes, textOf))
            found += std::to_string(view.LineOf(*slip.entry)) + " " + slip.entry->first + " ";
        EXPECT_EQ(found, slips) << text;
    }
}

}  // namespace
}  // namespace vantrel
