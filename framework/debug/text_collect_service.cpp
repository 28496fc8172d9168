#include "framework/debug/text_collect_service.h"

#include <regex>

#include "engine/records/json.h"
#include "engine/storage/files.h"
#include "engine/text/label.h"
#include "engine/text/label_changes.h"
#include "framework/controllers/controller_class.h"
#include "framework/ui/base_view.h"

namespace vantrel {

struct TextCollectService::Patterns {
    std::regex isNumeric{R"([(x+\-$]?\d+([:./\\]\d+)*[%kK)]?)"};
    /// A mark stands before a number, so that numbers within marks are never found by themselves.
    std::regex markOrNumber{R"(<[^<>]*>|\d+(,\d+)?)"};
    std::regex parentName{R"(#Popup\sId:\d+\s+|\(Clone\))"};
};

namespace {

struct TextCollection {
    std::vector<TextCollectInfo> Items;
};
BOOST_DESCRIBE_STRUCT(TextCollection, (), (Items))

std::string Trimmed(const std::string& text) {
    constexpr const char* blanks = " \t\r\n";
    const size_t first = text.find_first_not_of(blanks);
    return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::string WithPlaces(const std::string& text, const std::regex& markOrNumber) {
    std::string result;
    int place = 0;
    auto last = text.begin();
    for (std::sregex_iterator at(text.begin(), text.end(), markOrNumber), end; at != end; ++at) {
        const auto& match = (*at)[0];
        result.append(last, match.first);
        result += *match.first == '<' ? match.str() : "{" + std::to_string(place++) + "}";
        last = match.second;
    }
    return result.append(last, text.end());
}

void Replace(std::string& text, std::string_view from, std::string_view to) {
    for (size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size())
        text.replace(at, from.size(), to);
}

}  // namespace

TextCollectService::TextCollectService(std::filesystem::path folder) : _folder(std::move(folder)) {}
TextCollectService::~TextCollectService() = default;

void TextCollectService::Initialize() {
    _patterns = std::make_unique<Patterns>();
    Listen(OnAnyLabelChanged, [this](const Label& label) { Collect(label); });
}

void TextCollectService::Collect(const Label& label) {
    constexpr size_t LeastLength = 2;
    const SceneObject& object = label.Object();
    const std::string text = Trimmed(label.Text());
    if (object.Name() == "Name" || text.size() < LeastLength || std::regex_match(text, _patterns->isNumeric))
        return;
    const SceneObject* top = object.TopParent() ? object.TopParent() : &object;
    const auto* view = top->Get<BaseView>();
    _texts.insert({std::regex_replace(top->Name(), _patterns->parentName, ""),
                   view ? ControllerClassOf(*view) : std::string(), object.Name(),
                   WithPlaces(text, _patterns->markOrNumber)});
}

std::string TextCollectService::ToCSV() const {
    std::string table;
    for (const TextCollectInfo& info : _texts) {
        std::string text = info.Text;
        Replace(text, "\"", "\"\"");
        Replace(text, "\n", "\\n");
        table +=
            info.TopParentName + ", " + info.ControllerName + ", " + info.FieldName + ", \"" + text + "\"\n";
    }
    return table;
}

std::string TextCollectService::ToJson(bool prettyPrint) const {
    const TextCollection all{{_texts.begin(), _texts.end()}};
    return vantrel::ToJson(TypeOf<TextCollection>(), &all, Purpose::Store, prettyPrint);
}

std::string TextCollectService::SaveTexts() const {
    const bool isSaved = IsInitialized() && WriteFile(_folder / "texts.csv", ToCSV()) &&
                         WriteFile(_folder / "texts.json", ToJson(true));
    return isSaved ? std::to_string(_texts.size()) + " texts are in " + (_folder / "texts.csv").string()
                   : "The texts are not written.";
}

void TextCollectService::Dispose() {
    _texts.clear();
    ConfiguredService::Dispose();
}

}  // namespace vantrel
