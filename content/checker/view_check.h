#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "content/checker/sources.h"
#include "engine/records/lined_text.h"

namespace vantrel {

class KnownNames;
class Runtime;
class SceneObject;

/// Looks for what is wrong in the views. Each of its ways makes sense only where those before found nothing.
class ViewCheck {
public:
    ViewCheck(const std::filesystem::path& content, const KnownNames& names, const Languages& languages,
              Runtime& runtime);

    /// Reads their texts, word by word.
    void CheckWords();
    /// Builds them, without waking them.
    void CheckLinks();
    /// Lets each live for a moment by itself.
    void CheckLife();

    /// What is wrong, each with its file and, where that is known, its line.
    const std::vector<std::string>& Faults() const { return _faults; }

private:
    struct View {
        std::filesystem::path file;
        std::unique_ptr<LinedText> text;

        std::string PlaceOf(const Value::Map::value_type& entry) const;
    };

    void CheckWords(const std::string& name, const View& view);
    void CheckMotions(const View& view, const Value& player);
    void CheckTiles();
    void CheckTexts(const std::string& name, const SceneObject& view);
    void CheckFields(const std::string& name, const SceneObject& view);
    void CheckRoom(const std::string& name, const SceneObject& view);
    std::string PlaceOfText(const std::string& name, std::string_view text) const;
    void Add(const std::string& place, const std::string& what);

    const std::filesystem::path _folder;
    const KnownNames& _names;
    const Languages& _languages;
    Runtime& _runtime;
    std::map<std::string, View, std::less<>> _views;
    std::vector<std::string> _faults;
    /// So that a mistake in a file is not told again for each view that uses it.
    std::set<std::string> _told;
};

}  // namespace vantrel
