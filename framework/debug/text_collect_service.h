#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <typeindex>

#include "framework/core/base_service.h"

namespace vantrel {

class Label;

struct TextCollectServiceConfig : BaseServiceConfig {};
BOOST_DESCRIBE_STRUCT(TextCollectServiceConfig, (BaseServiceConfig), ())

/// A text that was on the screen, and where.
struct TextCollectInfo {
    std::string TopParentName, ControllerName, FieldName, Text;
    auto operator<=>(const TextCollectInfo&) const = default;
};
BOOST_DESCRIBE_STRUCT(TextCollectInfo, (), (TopParentName, ControllerName, FieldName, Text))

/// Gathers every text that the game shows, for those who translate it. Numbers count as places for numbers.
class TextCollectService : public ConfiguredService<TextCollectServiceConfig> {
public:
    explicit TextCollectService(std::filesystem::path folder) : _folder(std::move(folder)) {}

    void Collect(const Label& label);
    std::string ToCSV() const;
    std::string ToJson(bool prettyPrint) const;
    /// Writes the texts into two files. Gives what there is to say about it.
    std::string SaveTexts() const;
    void Dispose() override;

protected:
    void Initialize() override;

private:
    std::set<TextCollectInfo> Texts() const;

    const std::filesystem::path _folder;
    /// The texts, each without its controller but with the class of its view: a view speaks before a
    /// controller takes it.
    std::set<std::pair<TextCollectInfo, std::type_index>> _texts;
};

}  // namespace vantrel
