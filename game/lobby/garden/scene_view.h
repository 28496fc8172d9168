#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/text/label.h"
#include "framework/ui/base_view.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

class ControllerFactory;

/// Something that can stand in a garden. One with parts before and behind others, such as a tree and its
/// falling leaves, has several of these with one id; the first one is where it is bought.
class SceneItemView : public Component {
public:
    int _itemId = 0;
    std::string _clip = "Grow";  ///< how it comes

    /// Lets the whole thing come, with all its parts, and gives the seconds that this takes.
    float Reveal();

    BOOST_DESCRIBE_CLASS(SceneItemView, (Component), (_itemId, _clip), (), ())

private:
    float PlayClip();
};

/// A garden behind everything else, with all that can stand in it.
class SceneView : public BaseView {
public:
    /// Makes the view of a garden. One that has no view of its own gets a plain one, where everything can be
    /// bought all the same.
    static SceneView* Create(ControllerFactory& factory, int sceneId, SceneObject* parent = nullptr);

    std::vector<SceneItemView*> Items() const { return Object().GetAllBelow<SceneItemView>(); }
    SceneItemView* Find(int itemId) const;
    /// Lets all things go that can stand in the garden; the place itself stays.
    void HideItems(float seconds);
    /// Lets the garden come out of the landscape, or go back into it.
    void Fade(bool isShown, float seconds, std::function<void()> onComplete = {});

    BOOST_DESCRIBE_CLASS(SceneView, (BaseView), (), (), ())
};

/// The button over the place where an item will stand, with its price.
class SceneItemButtonView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<Label> _price;
    Ref<SceneObject> _affordable;  ///< shown when there are enough clovers

    BOOST_DESCRIBE_CLASS(SceneItemButtonView, (BaseView), (_button, _price, _affordable), (), ())
};

}  // namespace vantrel
