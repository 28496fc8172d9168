#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/records/value.h"

namespace vantrel {

class AssetSource;

/// The texts of all views, and what their words for each other mean: "use", parameters, slots and colours.
/// What comes out is nothing but plain objects.
class ViewTexts {
public:
    /// Is told what is wrong, and in which view.
    using Complain = std::function<void(std::string_view view, const std::string& what)>;

    ViewTexts(AssetSource& assets, Complain complain) : _assets(assets), _complain(std::move(complain)) {}

    /// The text of a view, read once. None when there is no such file, and an empty value when it can't be
    /// read.
    const Value* Find(std::string_view name);
    void Replace(std::string_view name, const std::string& text);
    void UseColours(const std::vector<std::string>& colours);
    /// Forgets all texts, so that a broken file says so again.
    void Clear() { _texts.clear(); }

    /// Puts the parameters in and the used files in place. `view` is the name for complaints.
    Value Expand(const Value& text, std::string_view view);

    bool KeepsSamples = false;  ///< to show views without the game
    bool IsTrial = false;       ///< missing parameters stay as they are, without a sample in their place

private:
    bool Claim(size_t values);
    void PutColours(Value& node) const;
    Value Defaults(const Value& text) const;
    Value Expand(const Value& node, const Value& parameters, int depth);

    AssetSource& _assets;
    Complain _complain;
    std::map<std::string, Value, std::less<>> _texts;
    Value _colours;      ///< by name
    std::string _where;  ///< the view that is being expanded
    size_t _room = 0;    ///< how many values it may still take
};

}  // namespace vantrel
