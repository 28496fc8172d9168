#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/links.h"

namespace vantrel {

class AssetSource;
class SceneObject;

// How the objects of a view find each other by name.

/// Where the object lies: "Popup/frame/title", from the object below `above` on.
std::string PathOf(const SceneObject& object, const SceneObject* above);

/// The one object below `above` whose name this is, however deep it lies, or the end of whose path. Of two,
/// the first, with a fault.
SceneObject* FindPart(SceneObject& above, std::string_view path, std::string& fault);

/// Adds the fields below this object that are unset and should not be, as "Popup/frame/title: Class._field is
/// unset". Those in `open` still wait for a parameter.
void FindUnsetLinks(const SceneObject& view, const std::set<const void*>& open,
                    std::vector<std::string>& unset);

/// Adds the calls by name for which there is no method, as "Popup/close: Button._onClick: …".
void FindVainCalls(const SceneObject& view, std::vector<std::string>& vain);

/// Looks up the links of one object: first below itself, then below those above it.
class TreeLinks : public LinkSource {
public:
    TreeLinks(AssetSource& assets, SceneObject& from) : _assets(assets), _from(from) {}

    /// Says which name belongs to two objects; empty when none does.
    const std::string& Fault() const { return _fault; }

    SceneObject* FindObject(std::string_view path) override;
    const Sprite* FindSprite(std::string_view name) override;
    const AudioClip* FindSound(std::string_view name) override;

private:
    AssetSource& _assets;
    SceneObject& _from;
    std::string _fault;
};

}  // namespace vantrel
