#include "framework/content/asset_bundle_rules.h"

#include <algorithm>
#include <cctype>

#include "engine/base/lower_case.h"

namespace vantrel {

namespace {

bool IsSame(const std::string& a, const std::string& b) { return LowerCase(a) == LowerCase(b); }
bool BeginsWith(const std::string& name, const std::string& prefix) {
    return LowerCase(name).starts_with(LowerCase(prefix));
}

bool HasSame(const std::vector<std::string>& names, const std::string& name) {
    return std::ranges::any_of(names, [&](const auto& other) { return IsSame(other, name); });
}

std::string NumberAfter(const std::string& name, const std::string& prefix) {
    size_t end = prefix.size();
    while (end < name.size() && std::isdigit(static_cast<unsigned char>(name[end]))) ++end;
    return name.substr(prefix.size(), end - prefix.size());
}

}  // namespace

bool PrefixAndIndexRule::IsDependencyValid(const std::string& bundle, const std::string& needed) const {
    if (!bundle.starts_with(_bundlePrefix) || !needed.starts_with(_dependOnBundlePrefix)) return false;
    const std::string index = NumberAfter(bundle, _bundlePrefix);
    return !_checkSuffixIndex || (!index.empty() && index == NumberAfter(needed, _dependOnBundlePrefix));
}

bool PrefixAndWordRule::IsDependencyValid(const std::string& bundle, const std::string& needed) const {
    return BeginsWith(bundle, _bundlePrefix) && IsSame(needed, _dependOnBundleName);
}

bool GroupCommonRelationsRule::IsInScope(const std::string& name) const {
    return BeginsWith(name, _bundleRoot) && name.size() >= _bundleRoot.size() + _separatorKeyWord.size() +
                                                               _groupNameSuffix.size() +
                                                               _groupNamePrefix.size();
}

bool GroupCommonRelationsRule::IsCommon(const std::string& name) const {
    const std::string word = LowerCase(_separatorKeyWord + _commonKeyWord), lower = LowerCase(name);
    return lower.starts_with(word) || lower.ends_with(word) ||
           lower.find(word + LowerCase(_separatorKeyWord)) != std::string::npos;
}

std::vector<std::string> GroupCommonRelationsRule::GroupsOf(const std::string& name) const {
    std::vector<std::string> groups;
    std::string rest = LowerCase(name).substr(_bundleRoot.size());
    while (!rest.empty()) {
        const size_t end =
            _separatorKeyWord.empty() ? std::string::npos : rest.find(LowerCase(_separatorKeyWord));
        const std::string part = rest.substr(0, end);
        const bool isGroup = (!_groupNameSuffix.empty() && part.ends_with(LowerCase(_groupNameSuffix))) ||
                             (!_groupNamePrefix.empty() && part.starts_with(LowerCase(_groupNamePrefix)));
        if (isGroup) groups.push_back(part);
        rest = end == std::string::npos ? "" : rest.substr(end + _separatorKeyWord.size());
    }
    return groups;
}

bool GroupCommonRelationsRule::IsDependencyValid(const std::string& bundle, const std::string& needed) const {
    if (!IsInScope(bundle) || !IsInScope(needed) || IsCommon(bundle) || !IsCommon(needed)) return false;
    const std::vector<std::string> groups = GroupsOf(bundle), others = GroupsOf(needed);
    return std::ranges::find_first_of(groups, others) != groups.end();
}

bool DirectDependencyRule::DoesAllowDependOn(const std::string& bundle, const std::string& needed) const {
    return IsSame(bundle, _bundleName) && HasSame(_allowedDependencies, needed);
}

bool AssetBundleRules::IsDependencyValid(const std::string& bundle, const std::string& needed) const {
    const auto allows = [&](const auto& rule) { return rule.IsDependencyValid(bundle, needed); };
    return IsSame(bundle, needed) || HasSame(_allowedDependOnBundles, needed) ||
           (_allowChildDependOnParent && IsSubBundle(bundle, needed)) ||
           std::ranges::any_of(_allowedDependOnBundlePrefixes,
                               [&](const auto& prefix) { return BeginsWith(needed, prefix); }) ||
           std::ranges::any_of(_prefixAndIndexRules, allows) ||
           std::ranges::any_of(_prefixAndWordRules, allows) ||
           std::ranges::any_of(_groupCommonRelationsRules, allows) ||
           std::ranges::any_of(_directDependencies,
                               [&](const auto& rule) { return rule.DoesAllowDependOn(bundle, needed); });
}

bool IsSubBundle(const std::string& childBundle, const std::string& parentBundle) {
    return childBundle.size() > parentBundle.size() && childBundle.starts_with(parentBundle + "_");
}

void AssetBundleSize::Add(const AssetBundleSize& other) {
    BundleSize += other.BundleSize;
    TextureSize += other.TextureSize;
    SoundSize += other.SoundSize;
    PrefabSize += other.PrefabSize;
}

}  // namespace vantrel
