#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include <boost/describe/class.hpp>

namespace vantrel {

/// Bundles of one beginning may need those of another: "level_12" needs "levelart_12".
struct PrefixAndIndexRule {
    std::string _bundlePrefix, _dependOnBundlePrefix;
    bool _checkSuffixIndex = true;  ///< only with the same number behind it
    bool IsDependencyValid(const std::string& bundle, const std::string& needed) const;
};
BOOST_DESCRIBE_STRUCT(PrefixAndIndexRule, (), (_bundlePrefix, _dependOnBundlePrefix, _checkSuffixIndex))

struct PrefixAndWordRule {
    std::string _bundlePrefix, _dependOnBundleName;
    bool IsDependencyValid(const std::string& bundle, const std::string& needed) const;
};
BOOST_DESCRIBE_STRUCT(PrefixAndWordRule, (), (_bundlePrefix, _dependOnBundleName))

/// Bundles of a group may need what the group has in common: "XXXX_spring2024season^levels" needs
/// "XXXX_spring2024season^common".
struct GroupCommonRelationsRule {
    std::string _bundleRoot = "XXXX_", _commonKeyWord = "common";
    std::string _groupNamePrefix, _groupNameSuffix = "season", _separatorKeyWord = "^";
    bool IsDependencyValid(const std::string& bundle, const std::string& needed) const;

private:
    bool IsInScope(const std::string& name) const;
    bool IsCommon(const std::string& name) const;
    std::vector<std::string> GroupsOf(const std::string& name) const;
};
BOOST_DESCRIBE_STRUCT(GroupCommonRelationsRule, (),
                      (_bundleRoot, _commonKeyWord, _groupNamePrefix, _groupNameSuffix, _separatorKeyWord))

struct DirectDependencyRule {
    std::string _bundleName;
    std::vector<std::string> _allowedDependencies;
    bool DoesAllowDependOn(const std::string& bundle, const std::string& needed) const;
};
BOOST_DESCRIBE_STRUCT(DirectDependencyRule, (), (_bundleName, _allowedDependencies))

/// Which bundle may need which other one, so that nobody has to fetch half of the game for one picture. Names
/// count without regard to capitals.
struct AssetBundleRules {
    bool FailOnPrefabDependenciesViolations = true;  ///< of views
    bool FailOnBuildDependenciesViolations = false;  ///< of anything
    bool _allowChildDependOnParent = true;           ///< "ui_lobby" needs "ui"
    std::vector<std::string> _allowedDependOnBundles, _allowedDependOnBundlePrefixes;
    std::vector<PrefixAndIndexRule> _prefixAndIndexRules;
    std::vector<PrefixAndWordRule> _prefixAndWordRules;
    std::vector<GroupCommonRelationsRule> _groupCommonRelationsRules;
    std::vector<DirectDependencyRule> _directDependencies;

    bool IsDependencyValid(const std::string& bundleName, const std::string& dependedOnBundleName) const;
};
BOOST_DESCRIBE_STRUCT(AssetBundleRules, (),
                      (FailOnPrefabDependenciesViolations, FailOnBuildDependenciesViolations,
                       _allowChildDependOnParent, _allowedDependOnBundles, _allowedDependOnBundlePrefixes,
                       _prefixAndIndexRules, _prefixAndWordRules, _groupCommonRelationsRules,
                       _directDependencies))

/// Whether one bundle is a part of another, as "ui_lobby" is of "ui"; here capitals count.
bool IsSubBundle(const std::string& childBundle, const std::string& parentBundle);

/// The size of a bundle, for the report after packing.
struct AssetBundleSize {
    int64_t BundleSize = 0, TextureSize = 0, SoundSize = 0, PrefabSize = 0;
    void Add(const AssetBundleSize& other);
};

}  // namespace vantrel
