#include "engine/animation/clip.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <stdexcept>

#include "engine/base/log.h"
#include "engine/bundles/asset_source.h"
#include "engine/records/color.h"
#include "engine/records/json.h"
#include "engine/records/value.h"
#include "engine/scene/scene_object.h"

namespace vantrel {

namespace {

float ReadNumber(const Value& value) {
    if (!value.As<int64_t>() && !value.As<double>())
        throw std::runtime_error("is no number: " + ToJson(value));
    return static_cast<float>(value.Number());
}

/// One number for all parts, a list, a colour, or true and false.
ClipValue ReadNumbers(const Value& value, int count) {
    ClipValue numbers{};
    if (const auto* list = value.As<Value::List>()) {
        if (list->size() != static_cast<size_t>(count)) {
            throw std::runtime_error("needs " + std::to_string(count) + " numbers: " + ToJson(value));
        }
        std::ranges::transform(*list, numbers.begin(), ReadNumber);
    } else if (Color color; count == 4 && ColorFromText(color, value.Text())) {
        numbers = {color.r, color.g, color.b, color.a};
    } else if (value.As<bool>()) {
        numbers[0] = value.IsTrue() ? 1 : 0;
    } else {
        numbers.fill(ReadNumber(value));
    }
    return numbers;
}

Ease ReadEase(const Value& value) {
    Ease ease{};
    if (!FromJson(ToJson(value), ease)) throw std::runtime_error("has an unknown ease: " + ToJson(value));
    return ease;
}

float ReadTime(const std::string& text) {
    float time = -1;
    const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), time);
    if (fault != std::errc() || end != text.data() + text.size() || !(time >= 0)) {
        throw std::runtime_error("is no time");
    }
    return time;
}

const Value::Map& EntriesOf(const Value& clip, std::string_view name) {
    static const Value::Map none;
    const Value* entries = clip.Find(name);
    return entries && entries->As<Value::Map>() ? *entries->As<Value::Map>() : none;
}

}  // namespace

std::shared_ptr<const Clip> Clip::Parse(std::string_view json, std::string* error) {
    Value text;
    if (!FromJson(json, text, error)) return nullptr;
    const auto clip = std::make_shared<Clip>();
    std::string place;
    try {
        for (const auto& [name, keys] : EntriesOf(text, "tracks")) {
            place = name;
            const size_t dot = name.rfind('.');
            std::string property = dot == std::string::npos ? name : name.substr(dot + 1);
            Track track{
                dot == std::string::npos ? "" : name.substr(0, dot), nullptr, property.starts_with('+'), {}};
            if (track.isRelative) property.erase(0, 1);
            track.property = FindClipProperty(property);
            if (!track.property) throw std::runtime_error("is no property");
            if (track.isRelative && !track.property->get) throw std::runtime_error("can't be added to");
            if (!keys.As<Value::List>() || keys.As<Value::List>()->empty())
                throw std::runtime_error("needs keys");

            for (const Value& entry : *keys.As<Value::List>()) {
                const auto* parts = entry.As<Value::List>();
                if (!parts || parts->size() < 2)
                    throw std::runtime_error("needs keys of [time, value, ease]");
                Key key{ReadNumber((*parts)[0]),
                        {},
                        {},
                        parts->size() > 2 ? ReadEase((*parts)[2]) : Ease::InOutSine};
                if (track.property->setText) {
                    key.text = (*parts)[1].Text();
                } else {
                    key.value = ReadNumbers((*parts)[1], track.property->count);
                }
                if (key.time < (track.keys.empty() ? 0 : track.keys.back().time)) {
                    throw std::runtime_error("needs its keys in the order of time");
                }
                track.keys.push_back(std::move(key));
            }
            clip->_length = std::max(clip->_length, track.keys.back().time);
            clip->_tracks.push_back(std::move(track));
        }
        for (const auto& [time, method] : EntriesOf(text, "calls")) {
            place = time;
            clip->_calls.push_back({ReadTime(time), std::string(method.Text())});
            clip->_length = std::max(clip->_length, clip->_calls.back().time);
        }
        std::ranges::stable_sort(clip->_calls, [](const Call& a, const Call& b) { return a.time < b.time; });
        if (const Value* length = text.Find("length")) {
            place = "length";
            if (ReadNumber(*length) < clip->_length)
                throw std::runtime_error("ends before the last key or call");
            clip->_length = ReadNumber(*length);
        }
        clip->_loops = text.Find("loop") && text.Find("loop")->IsTrue();
    } catch (const std::exception& failure) {
        if (error) *error = "\"" + place + "\" " + failure.what();
        return nullptr;
    }
    return clip;
}

std::shared_ptr<const Clip> Clip::Find(AssetSource& assets, const std::string& name) {
    struct Known {
        std::string text;
        std::shared_ptr<const Clip> clip;
    };
    static std::map<std::string, Known> known;

    const std::string* text = assets.FindData("clips", name);
    if (!text) return nullptr;
    const auto [found, isNew] = known.try_emplace(name);
    Known& entry = found->second;
    if (isNew || entry.text != *text) {
        std::string error;
        entry = {*text, Parse(*text, &error)};
        if (!entry.clip) LogError("the clip " + name + " is broken: " + error);
    }
    return entry.clip;
}

void ClipMotion::Bind(std::shared_ptr<const Clip> clip, SceneObject& root) {
    _clip = std::move(clip);
    _targets.clear();
    if (!_clip) return;
    for (const Clip::Track& track : _clip->_tracks) {
        SceneObject* object = root.Find(track.path);
        _targets.push_back({object, object && track.isRelative ? track.property->get(*object) : ClipValue{}});
    }
}

void ClipMotion::SettleRelative() const {
    if (_clip) Show(_clip->Length(), true);
}

void ClipMotion::Show(float time, bool onlyRelative) const {
    for (size_t i = 0; i < _targets.size(); ++i) {
        const Clip::Track& track = _clip->_tracks[i];
        const auto& [object, start] = _targets[i];
        if (!object || (onlyRelative && !track.isRelative)) continue;

        const auto next = std::ranges::find_if(track.keys, [=](const auto& k) { return k.time > time; });
        const Clip::Key& from = next == track.keys.begin() ? *next : *(next - 1);
        if (track.property->setText) {
            track.property->setText(*object, from.text);
            continue;
        }
        ClipValue value = from.value;
        if (next != track.keys.begin() && next != track.keys.end()) {
            const float share = Apply(next->ease, (time - from.time) / (next->time - from.time));
            for (size_t part = 0; part < value.size(); ++part)
                value[part] = Lerp(value[part], next->value[part], share);
        }
        for (size_t part = 0; part < value.size(); ++part) value[part] += start[part];
        track.property->set(*object, value);
    }
}

}  // namespace vantrel
