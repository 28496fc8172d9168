/*
 * Gathers the texts of changed labels and writes them as a table and as JSON. Each change goes to
 * Collect, which drops labels named "Name", single characters and bare numbers, turns the numbers
 * left into places and keeps the result in a set. Controllers are looked up only when Texts builds
 * a report, on which ToCSV, ToJson and SaveTexts rest. Dispose forgets all that was gathered.
 */
#include "framework/debug/text_collect_service.h"

#include <cctype>

#include "engine/records/json.h"
#include "engine/storage/files.h"
#include "engine/text/label.h"
#include "engine/text/label_changes.h"
#include "engine/text/utf8.h"
#include "framework/controllers/controller_class.h"
#include "framework/ui/base_view.h"
#include "framework/ui/view_name.h"

namespace vantrel {

namespace {

// Wraps the list in a described type, since ToJson works from a type description.
struct TextCollection {
    std::vector<TextCollectInfo> Items;
};
BOOST_DESCRIBE_STRUCT(TextCollection, (), (Items))

std::string Trimmed(const std::string& text) {
    constexpr const char* blanks = " \t\r\n";
    const size_t first = text.find_first_not_of(blanks);
    // For "  Hi " the first kept sign is at 2 and the last at 3, so 3 - 2 + 1 = 2 characters
    // remain. A text of blanks alone becomes empty.
    return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

/// The end of the digits that begin there.
size_t SkipDigits(std::string_view text, size_t at) {
    while (at < text.size() && std::isdigit(static_cast<unsigned char>(text[at]))) ++at;
    // Gives back at unchanged when no digit stands there; the callers read that as "no number
    // here".
    return at;
}

/// A number and nothing else, such as 12:30, x3, +100, 50%, 10k or (5).
bool IsNumeric(std::string_view text) {
    const auto isOneOf = [text](size_t at, std::string_view signs) {
        return at < text.size() && signs.find(text[at]) != std::string_view::npos;
    };
    size_t at = isOneOf(0, "(x+-$") ? 1 : 0;
    // Each pass needs at least one digit. "12:30" stops at 2, steps over the colon, and ends at 5,
    // the size of the text; "12:" fails because nothing follows the colon.
    for (;; ++at) {
        const size_t end = SkipDigits(text, at);
        if (end == at) return false;
        at = end;
        if (!isOneOf(at, ":./\\")) break;
    }
    if (isOneOf(at, "%kK)")) ++at;
    return at == text.size();
}

/// A place for each number, but not for those within marks such as <size=120%>.
std::string ReplaceNumbers(std::string_view text) {
    std::string result;
    int place = 0;
    for (size_t at = 0; at < text.size();) {
        // Looking for either bracket keeps a lone "<" from swallowing text: in "5 < 6 <b>" the
        // first one meets another "<" and counts as plain text, while "<b>" is copied whole.
        size_t end = text[at] == '<' ? text.find_first_of("<>", at + 1) : std::string_view::npos;
        if (end != std::string_view::npos && text[end] == '>') {
            result += text.substr(at, end + 1 - at);
            at = end + 1;
            continue;
        }
        end = SkipDigits(text, at);
        if (end == at) {
            result += text[at++];
            continue;
        }
        // A comma with digits right after it belongs to the number: "1,250 of 3" becomes "{0} of
        // {1}", but "3, 4" has two places.
        if (end < text.size() && text[end] == ',' && SkipDigits(text, end + 1) > end + 1)
            end = SkipDigits(text, end + 1);
        result += "{" + std::to_string(place++) + "}";
        at = end;
    }
    return result;
}

void Replace(std::string& text, std::string_view from, std::string_view to) {
    // The search goes on behind the inserted text. Otherwise the doubling of quotes would find its
    // own quotes again and never end.
    for (size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size())
        text.replace(at, from.size(), to);
}

}  // namespace

void TextCollectService::Initialize() {
    Listen(OnAnyLabelChanged, [this](const Label& label) { Collect(label); });
}

void TextCollectService::Collect(const Label& label) {
    const SceneObject& object = label.Object();
    const std::string text = Trimmed(label.Text());
    std::string_view afterFirst = text;
    // A character may take several bytes, so a single one is recognised by nothing being left
    // after it.
    if (!afterFirst.empty()) NextCharacter(afterFirst);
    if (object.Name() == "Name" || afterFirst.empty() || IsNumeric(text)) return;
    const SceneObject* top = object.GetTopParent() ? object.GetTopParent() : &object;
    const auto* view = top->Get<BaseView>();
    // The typeid of the dereferenced view is its actual class, not BaseView; void stands for a top
    // object without a view.
    _texts.insert(
        {{ViewNameOf(*top), {}, object.Name(), ReplaceNumbers(text)}, view ? typeid(*view) : typeid(void)});
}

std::set<TextCollectInfo> TextCollectService::Texts() const {
    std::set<TextCollectInfo> texts;
    // The pair is copied, so moving info away leaves _texts whole. Entries of different views that
    // get the same controller and are otherwise equal become one.
    for (auto [info, view] : _texts) {
        info.ControllerName = ControllerClassOf(view);
        texts.insert(std::move(info));
    }
    return texts;
}

std::string TextCollectService::ToCSV() const {
    std::string table;
    for (const TextCollectInfo& info : Texts()) {
        std::string text = info.Text;
        // Quotes are doubled because the field is quoted, and line feeds are spelled out so that
        // each entry stays on one line.
        Replace(text, "\"", "\"\"");
        Replace(text, "\n", "\\n");
        table +=
            info.TopParentName + ", " + info.ControllerName + ", " + info.FieldName + ", \"" + text + "\"\n";
    }
    return table;
}

std::string TextCollectService::ToJson(bool prettyPrint) const {
    const std::set<TextCollectInfo> texts = Texts();
    const TextCollection all{{texts.begin(), texts.end()}};
    return vantrel::ToJson(TypeOf<TextCollection>(), &all, Purpose::Store, prettyPrint);
}

std::string TextCollectService::SaveTexts() const {
    const bool isSaved = IsInitialized() && WriteFile(_folder / "texts.csv", ToCSV()) &&
                         WriteFile(_folder / "texts.json", ToJson(true));
    return isSaved ? std::to_string(Texts().size()) + " texts are in " + (_folder / "texts.csv").string()
                   : "The texts are not written.";
}

void TextCollectService::Dispose() {
    _texts.clear();
    ConfiguredService::Dispose();
}

}  // namespace vantrel
