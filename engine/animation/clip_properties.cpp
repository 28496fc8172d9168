/*
 * Finds, for the name of a property in a clip, the functions that read and write that part of a
 * scene object. The table in Properties() starts with the built-in names; AddClipProperty adds to
 * it or replaces an entry, and FindClipProperty hands out pointers into it. The helpers before the
 * table pick the component that holds the value. Without such a component, alpha, colour and fill
 * read as a default, and writing them does nothing.
 */
#include "engine/animation/clip_properties.h"

#include <map>

#include "engine/bundles/asset_source.h"
#include "engine/render/draw_groups.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/image.h"

namespace vantrel {

namespace {

/// From its anchors where the object has a rectangle, so that clips fit every screen.
Vec2 PlaceOf(SceneObject& object) {
    return object.Rect() ? object.Rect()->AnchoredPosition() : object.LocalPosition().XY();
}

// A place has no depth, so without a rectangle the object's own z is read back and kept.
void PutTo(SceneObject& object, Vec2 place) {
    if (object.Rect()) return object.Rect()->SetAnchoredPosition(place);
    object.SetLocalPosition({place, object.LocalPosition().z});
}

// A group goes before a drawable, here and in SetAlphaOf, so that the value read is the one that
// gets written.
float AlphaOf(SceneObject& object) {
    if (const auto* group = object.Get<CanvasGroup>()) return group->Alpha();
    const auto* drawable = object.Get<Drawable>();
    return drawable ? drawable->Alpha() : 1;
}

void SetAlphaOf(SceneObject& object, float alpha) {
    if (auto* group = object.Get<CanvasGroup>()) return group->SetAlpha(alpha);
    if (auto* drawable = object.Get<Drawable>()) drawable->SetAlpha(alpha);
}

ClipValue ColorOf(SceneObject& object) {
    const auto* drawable = object.Get<Drawable>();
    const Color color = drawable ? drawable->GetColor() : Color{};
    return {color.r, color.g, color.b, color.a};
}

void SetColorOf(SceneObject& object, const ClipValue& v) {
    if (auto* drawable = object.Get<Drawable>()) drawable->SetColor({v[0], v[1], v[2], v[3]});
}

// Unlike alpha, this reaches both components if the object has both.
void SetSpriteOf(SceneObject& object, std::string_view name) {
    const Sprite* sprite = object.GetScene().Engine().assets->FindSprite(name);
    if (auto* image = object.Get<Image>()) image->SetSprite(sprite);
    if (auto* renderer = object.Get<SpriteRenderer>()) renderer->SetSprite(sprite);
}

float FillOf(SceneObject& object) {
    const auto* image = object.Get<Image>();
    return image ? image->FillAmount() : 1;
}

void SetFillOf(SceneObject& object, float amount) {
    if (auto* image = object.Get<Image>()) image->SetFillAmount(amount);
}

using Object = SceneObject;
using Numbers = const ClipValue;

// Made at the first call, so properties can be added whatever the order in which static objects
// are initialised.
std::map<std::string, ClipProperty, std::less<>>& Properties() {
    // The number in front tells how many of the four floats count. "active" needs a full 1: a
    // value of 0.99 on the way up still switches the object off. "sprite" takes a text, so its get
    // and set are null and must not be called.
    static std::map<std::string, ClipProperty, std::less<>> properties{
        {"position",
         {2,
          [](Object& o) {
              return ClipValue{PlaceOf(o).x, PlaceOf(o).y};
          },
          [](Object& o, Numbers& v) {
              PutTo(o, {v[0], v[1]});
          }}},
        {"x",
         {1, [](Object& o) { return ClipValue{PlaceOf(o).x}; },
          [](Object& o, Numbers& v) {
              // The other coordinate is read anew at each write, so x and y can be moved
              // separately without undoing each other.
              PutTo(o, {v[0], PlaceOf(o).y});
          }}},
        {"y",
         {1, [](Object& o) { return ClipValue{PlaceOf(o).y}; },
          [](Object& o, Numbers& v) {
              PutTo(o, {PlaceOf(o).x, v[0]});
          }}},
        {"scale",
         {2,
          [](Object& o) {
              return ClipValue{o.LocalScale().x, o.LocalScale().y};
          },
          [](Object& o, Numbers& v) {
              o.SetLocalScale(Vec2{v[0], v[1]});
          }}},
        {"rotation",
         {1, [](Object& o) { return ClipValue{o.LocalRotation()}; },
          [](Object& o, Numbers& v) { o.SetLocalRotation(v[0]); }}},
        {"size",
         {2,
          [](Object& o) {
              return ClipValue{o.AddRect().SizeDelta().x, o.AddRect().SizeDelta().y};
          },
          [](Object& o, Numbers& v) {
              o.AddRect().SetSizeDelta({v[0], v[1]});
          }}},
        {"alpha",
         {1, [](Object& o) { return ClipValue{AlphaOf(o)}; },
          [](Object& o, Numbers& v) { SetAlphaOf(o, v[0]); }}},
        {"color", {4, ColorOf, SetColorOf}},
        {"active",
         {1, [](Object& o) { return ClipValue{o.IsActiveSelf() ? 1.0f : 0.0f}; },
          [](Object& o, Numbers& v) { o.SetActive(v[0] >= 1); }}},
        {"fill",
         {1, [](Object& o) { return ClipValue{FillOf(o)}; },
          [](Object& o, Numbers& v) { SetFillOf(o, v[0]); }}},
        {"sprite", {0, nullptr, nullptr, SetSpriteOf}},
    };
    return properties;
}

}  // namespace

void AddClipProperty(std::string name, const ClipProperty& property) {
    Properties().insert_or_assign(std::move(name), property);
}

// The pointer stays valid, as entries are not removed and a std::map does not move them. A
// replaced entry is overwritten in place, so pointers from before see the new functions.
const ClipProperty* FindClipProperty(std::string_view name) {
    const auto found = Properties().find(name);
    return found == Properties().end() ? nullptr : &found->second;
}

}  // namespace vantrel
