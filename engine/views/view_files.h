#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/records/value.h"
#include "engine/scene/component.h"
#include "engine/views/view_texts.h"

namespace vantrel {

class AssetSource;
class ComponentRegistry;
class Scene;
class SceneObject;

/// What `ViewFiles::ValidateViews` has found.
struct ViewReport {
    std::vector<std::string> faults;  ///< mistakes in files, and links that are unset and should not be
    std::vector<std::string> plain;   ///< classes called "…View" that no file has yet
};

/// Builds trees of objects from the texts in content/views.
///
///     { "use": "PopupFrame", "title": "Well done!",
///       "body": [ { "name": "coins", "use": "PackageView", "at": "top", "position": [0, -40] } ],
///       "EndGameSummaryPopupView": { "_coinPackageView": "coins" } }
///
/// An object has a name, components under their class names (the only keys with a capital letter), and
/// "children". Its rectangle: "at" is the point of the parent that it hangs on ("center", "top left", …;
/// "fill", or "fill top" for one edge), "position" the way from there to the same point of the object,
/// "size", "margin" (left, bottom, right, top) where it fills, "pivot", "scale", "rotation", "z"; "place":
/// [x, y] instead makes an object of the world without a rectangle. "active": false leaves it switched off.
///
/// "use" takes over another file. What else is written there are that file's parameters: "$title" in it is
/// replaced, and an object with "slot": "body" gets the children that are given under "body". Components and
/// places written beside "use" come on top; "set": { "title": { … } } reaches further in. "defaults" in
/// a file serve parameters that are not given; where there is no default either, the field is left out. An
/// object with "if": "count" is only there when that parameter is.
///
/// "#ink" is a colour by its name in content/look/colours.json.
///
/// Fields that point at objects, and "set", name them: "close" is found wherever it lies in the view. Where
/// two have that name, as much of the path as tells them apart goes before it: "play/price". What lies below
/// the object itself is looked through first, then what lies below those above it.
///
/// "sample" holds what the game would put in, to show the view without the game:
///
///     "sample": { "time": "2d 4h", "icon": "icon_chest", "fill": 0.6, "claimed": false, "$title": "Shop",
///                 "row": [ { "name": "Aiko" }, { "name": "Ben" } ], "list": { "children": [ … ] } }
///
/// By the name of an object: its text, picture, or how far it is filled; whether it is shown; as many copies
/// as the list is long; or a sample of what lies below it, with components and "children" as anywhere else.
/// "$title" gives a parameter of the file.
class ViewFiles {
public:
    ViewFiles(AssetSource& assets, const ComponentRegistry& classes)
        : _assets(assets),
          _classes(classes),
          _texts(assets, [this](std::string_view view, const std::string& what) { Complain(view, what); }) {}
    ViewFiles(const ViewFiles&) = delete;

    const ComponentRegistry& Classes() const { return _classes; }

    /// Builds the view of that name. What is wrong in its file goes to the log with its place, and the rest
    /// is built. Where there is no file, or none that can be read, a class of that name (or "…View") gives a
    /// plain view; without one either, the answer is none.
    SceneObject* Create(Scene& scene, std::string_view name, SceneObject* parent);
    /// Builds a view from a text that is no file of its own.
    SceneObject& Build(Scene& scene, const Value& text, SceneObject* parent, std::string_view where);

    void ShowSamples() { _texts.KeepsSamples = true; }
    /// Takes these colours, the later ones over those before, and puts them into all texts anew.
    void UseColours(const std::vector<std::string>& colours) { _texts.UseColours(colours); }
    /// Replaces the text of a file while it is being edited.
    void Replace(std::string_view name, const std::string& text) { _texts.Replace(name, text); }
    /// Takes a text from outside in place of the game's own. It is tried out before it first wakes. As soon
    /// as one lacks what its classes need, all are the game's own again: they may use each other.
    void ReplaceByNewer(const std::string& name, const std::string& text, std::string own);

    /// Builds a view for code that must not wait for its art: an object with this component and, under it,
    /// something plain for each link that it needs.
    SceneObject& CreatePlain(Scene& scene, const ComponentClass& type, SceneObject* parent);

    /// The links that are unset and should not be, as "Popup/frame/title: Class._field is unset".
    static std::vector<std::string> FindUnset(const SceneObject& view);

    /// What keeps a view from waking, and what else is wrong with it then. Finds out without waking it.
    std::vector<std::string> FindObstacles(Scene& scene, std::string_view name);

    /// Builds every view, without waking it. What a file leaves to its parameters is checked where it is
    /// used.
    ViewReport ValidateViews(Scene& scene);

    /// Says what a class of widget looks like in plain views: the file to use, which gets the field's name as
    /// "label".
    void SetPlainWidget(std::string widgetClass, std::string file) {
        _plainWidgets[std::move(widgetClass)] = std::move(file);
    }

private:
    /// The work that waits until all objects of a view are there.
    struct Unfinished {
        struct Fields {
            Component* component;
            Value values;
        };
        struct Sample {
            SceneObject* object;
            Value values;
        };
        const SceneObject* cradle;
        std::vector<Fields> components;
        std::vector<Sample> samples;
    };

    /// What is found in views that are only built to be checked.
    struct Trial {
        std::vector<std::string> faults, unset;
        std::set<const void*> open;  ///< fields that wait for a parameter
    };

    void Try(Trial* trial);
    Trial TryOut(Scene& scene, std::string_view name);
    void TryNewer(Scene& scene, std::string_view name);
    const ComponentClass* ClassOfView(std::string_view name) const;
    SceneObject& BuildObject(Scene& scene, const Value& node, SceneObject* parent, Unfinished& rest);
    SceneObject* FindToChange(SceneObject& above, std::string_view path);
    void Change(SceneObject& object, const Value& change, Unfinished& rest);
    void Finish(const Unfinished& rest);
    void Show(SceneObject& object, const Value& sample, const SceneObject* cradle);
    void ShowValue(SceneObject& object, const Value& value);
    void Complain(std::string_view view, const std::string& what);

    AssetSource& _assets;
    const ComponentRegistry& _classes;
    ViewTexts _texts;
    std::map<std::string, std::string> _plainWidgets;
    std::map<std::string, std::string> _own;  ///< texts that newer ones have replaced
    std::set<std::string, std::less<>> _tried;
    std::string _where;  ///< the file that is being built, for complaints
    Trial* _trial = nullptr;
};

}  // namespace vantrel
