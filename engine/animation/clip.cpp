#include "engine/animation/clip.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "engine/base/log.h"
#include "engine/bundles/asset_source.h"
#include "engine/records/color.h"
#include "engine/records/json.h"
#include "engine/records/value.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"

namespace vantrel {

namespace {

using Values = std::vector<float>;

struct Property {
    size_t count;
    Values (*get)(SceneObject&);
    void (*set)(SceneObject&, const Values&);
};

Vec2 PlaceOf(SceneObject& o) { return o.Rect() ? o.Rect()->AnchoredPosition() : o.LocalPosition().XY(); }
void PutTo(SceneObject& o, Vec2 place) {
    if (o.Rect()) return o.Rect()->SetAnchoredPosition(place);
    o.SetLocalPosition({place, o.LocalPosition().z});
}

const std::map<std::string, Property, std::less<>>& Properties() {
    static const std::map<std::string, Property, std::less<>> properties{
        {"position", {2, [](SceneObject& o) { return Values{PlaceOf(o).x, PlaceOf(o).y}; },
                      [](SceneObject& o, const Values& v) { PutTo(o, {v[0], v[1]}); }}},
        {"x", {1, [](SceneObject& o) { return Values{PlaceOf(o).x}; },
               [](SceneObject& o, const Values& v) { PutTo(o, {v[0], PlaceOf(o).y}); }}},
        {"y", {1, [](SceneObject& o) { return Values{PlaceOf(o).y}; },
               [](SceneObject& o, const Values& v) { PutTo(o, {PlaceOf(o).x, v[0]}); }}},
        {"scale", {2, [](SceneObject& o) { return Values{o.LocalScale().x, o.LocalScale().y}; },
                   [](SceneObject& o, const Values& v) { o.SetLocalScale(Vec2{v[0], v[1]}); }}},
        {"rotation", {1, [](SceneObject& o) { return Values{o.LocalRotation()}; },
                      [](SceneObject& o, const Values& v) { o.SetLocalRotation(v[0]); }}},
        {"size", {2, [](SceneObject& o) { return Values{o.AddRect().SizeDelta().x, o.AddRect().SizeDelta().y}; },
                  [](SceneObject& o, const Values& v) { o.AddRect().SetSizeDelta({v[0], v[1]}); }}},
        {"alpha", {1,
                   [](SceneObject& o) {
                       if (const auto* group = o.Get<CanvasGroup>()) return Values{group->Alpha()};
                       const auto* drawable = o.Get<Drawable>();
                       return Values{drawable ? drawable->Alpha() : 1};
                   },
                   [](SceneObject& o, const Values& v) {
                       if (auto* group = o.Get<CanvasGroup>()) return group->SetAlpha(v[0]);
                       if (auto* drawable = o.Get<Drawable>()) drawable->SetAlpha(v[0]);
                   }}},
        {"color", {4,
                   [](SceneObject& o) {
                       const auto* drawable = o.Get<Drawable>();
                       const Color c = drawable ? drawable->GetColor() : Color{};
                       return Values{c.r, c.g, c.b, c.a};
                   },
                   [](SceneObject& o, const Values& v) {
                       if (auto* drawable = o.Get<Drawable>()) drawable->SetColor({v[0], v[1], v[2], v[3]});
                   }}},
        {"active", {1, [](SceneObject& o) { return Values{o.IsActiveSelf() ? 1.0f : 0.0f}; },
                    [](SceneObject& o, const Values& v) { o.SetActive(v[0] >= 1); }}},
        {"fill", {1,
                  [](SceneObject& o) {
                      const auto* image = o.Get<Image>();
                      return Values{image ? image->FillAmount() : 1};
                  },
                  [](SceneObject& o, const Values& v) {
                      if (auto* image = o.Get<Image>()) image->SetFillAmount(v[0]);
                  }}},
    };
    return properties;
}

/// A number for all parts, a list, a colour, or true and false.
Values ReadValue(const Value& value, size_t count) {
    Values values;
    if (const auto* list = value.As<Value::List>()) {
        for (const Value& part : *list) values.push_back(static_cast<float>(part.Number()));
    } else if (const auto* flag = value.As<bool>()) {
        values.push_back(*flag ? 1 : 0);
    } else if (Color color; ColorFromText(color, value.Text())) {
        values = {color.r, color.g, color.b, color.a};
    } else {
        values.assign(count, static_cast<float>(value.Number()));
    }
    if (values.size() != count) throw std::runtime_error("a value needs " + std::to_string(count) + " numbers");
    return values;
}

}  // namespace

std::shared_ptr<const Clip> Clip::Parse(std::string_view json, std::string* error) {
    Value text;
    if (!FromJson(json, text, error)) return nullptr;
    const auto clip = std::make_shared<Clip>();
    try {
        if (const Value* loop = text.Find("loop")) clip->_loops = loop->IsTrue();
        if (const Value* tracks = text.Find("tracks"); tracks && tracks->As<Value::Map>()) {
            for (const auto& [name, keys] : *tracks->As<Value::Map>()) {
                Track track;
                const size_t dot = name.rfind('.');
                track.path = dot == std::string::npos ? "" : name.substr(0, dot);
                track.property = dot == std::string::npos ? name : name.substr(dot + 1);
                track.isRelative = track.property.starts_with('+');
                if (track.isRelative) track.property.erase(0, 1);
                const auto property = Properties().find(track.property);
                if (property == Properties().end()) throw std::runtime_error("there is no property " + track.property);
                if (!keys.As<Value::List>()) throw std::runtime_error(name + " needs a list of keys");
                for (const Value& entry : *keys.As<Value::List>()) {
                    const auto* parts = entry.As<Value::List>();
                    if (!parts || parts->size() < 2) throw std::runtime_error("a key of " + name + " is [time, value, ease]");
                    Ease ease = Ease::InOutSine;
                    if (parts->size() > 2 && !FromJson(ToJson((*parts)[2]), ease)) {
                        throw std::runtime_error("there is no ease " + std::string((*parts)[2].Text()));
                    }
                    track.keys.push_back({static_cast<float>((*parts)[0].Number()),
                                          ReadValue((*parts)[1], property->second.count), ease});
                    clip->_length = std::max(clip->_length, track.keys.back().time);
                }
                if (!track.keys.empty()) clip->_tracks.push_back(std::move(track));
            }
        }
        if (const Value* calls = text.Find("calls"); calls && calls->As<Value::Map>()) {
            for (const auto& [time, method] : *calls->As<Value::Map>()) {
                clip->_calls.push_back({std::strtof(time.c_str(), nullptr), std::string(method.Text())});
                clip->_length = std::max(clip->_length, clip->_calls.back().time);
            }
            std::stable_sort(clip->_calls.begin(), clip->_calls.end(),
                             [](const Call& a, const Call& b) { return a.time < b.time; });
        }
        if (const Value* length = text.Find("length")) clip->_length = static_cast<float>(length->Number());
    } catch (const std::exception& failure) {
        if (error) *error = failure.what();
        return nullptr;
    }
    return clip;
}

std::shared_ptr<const Clip> Clip::Find(AssetSource& assets, const std::string& name) {
    static std::map<const std::string*, std::shared_ptr<const Clip>> known;  // by the text, which stays where it is
    const std::string* text = assets.FindData("clips", name);
    if (!text) return nullptr;
    const auto found = known.find(text);
    if (found != known.end()) return found->second;
    std::string error;
    const auto clip = Parse(*text, &error);
    if (!clip) LogError("the clip " + name + " is broken: " + error);
    return known.emplace(text, clip).first->second;
}

Clip::Binding::Binding(std::shared_ptr<const Clip> clip, SceneObject& root) : _clip(std::move(clip)) {
    for (const Track& track : _clip->_tracks) {
        SceneObject* target = root.Find(track.path);
        _targets.push_back(target);
        _starts.push_back(target && track.isRelative ? Properties().find(track.property)->second.get(*target) : Values());
    }
}

void Clip::Binding::Show(float time) const {
    for (size_t i = 0; i < _targets.size(); ++i) {
        if (!_targets[i]) continue;
        const Track& track = _clip->_tracks[i];
        size_t next = 0;
        while (next < track.keys.size() && track.keys[next].time <= time) ++next;
        Values value = track.keys[next == 0 ? 0 : next - 1].value;
        if (next > 0 && next < track.keys.size()) {
            const Key &from = track.keys[next - 1], &to = track.keys[next];
            const float share = Apply(to.ease, (time - from.time) / (to.time - from.time));
            for (size_t part = 0; part < value.size(); ++part) value[part] = Lerp(from.value[part], to.value[part], share);
        }
        for (size_t part = 0; part < _starts[i].size(); ++part) value[part] += _starts[i][part];
        Properties().find(track.property)->second.set(*_targets[i], value);
    }
}

}  // namespace vantrel
