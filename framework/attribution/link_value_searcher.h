#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/records/value.h"

namespace vantrel {

/// Somebody who waits for a link that says what they want to know. They are told once, as soon as one link
/// has a value for each of their keys.
class LinkValueSearcher {
public:
    using Callback = std::function<void(const std::vector<std::string>& values)>;

    /// `hierarchy` is for what the attribution service knows of a link, which can be a map of maps: the keys
    /// are looked for in the first of these entries that is there, or at the top if none is named.
    LinkValueSearcher(std::vector<std::string> hierarchy, std::vector<std::string> keys, Callback callback)
        : _hierarchy(std::move(hierarchy)), _keys(std::move(keys)), _callback(std::move(callback)) {}

    void SearchInQuery(const std::string& link);
    void SearchInEventArgs(const Value& deepLink);

private:
    const Value* TryGetArgs(const Value& deepLink) const;
    void Search(const std::function<std::string(const std::string& key)>& find);

    std::vector<std::string> _hierarchy, _keys;
    Callback _callback;  ///< none once it has been called
};

}  // namespace vantrel
