#include "game/level/special/rope_view.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/scene/scene.h"

namespace vantrel {

namespace {

constexpr int Pieces = 10;
constexpr float TautStiffness = 600, LongestStep = 1 / 30.0f, LongestLag = 1;

}  // namespace

void RopeView::Tie(SceneObject& from, SceneObject& to) {
    _from = from;
    _to = to;
    _length = (to.ToWorld(_position) - from.ToWorld(_position)).Length() * _slack;
    _middle = (from.ToWorld(_position) + to.ToWorld(_position)) * 0.5f;
    for (auto& knot : _knots) {
        knot = _knot->Copy(&Object());
        knot->SetActive(true);
    }
    for (int i = 0; i < Pieces; ++i) {
        SceneObject& piece = _piece->Copy(&Object());
        piece.SetActive(true);
        _pieces.push_back(piece);
    }
}

void RopeView::Hold(const SceneObject& tile, Vec3 place) {
    const bool isFirst = _from.Get() == &tile;
    _knots[isFirst ? 0 : 1]->SetWorldPosition(place + _position);
    (isFirst ? _from : _to) = {};
}

void RopeView::OnLateUpdate() {
    const auto hasGone = [](const Ref<SceneObject>& tile) { return tile && !tile->IsActive(); };
    if ((!_from && !_to) || hasGone(_from) || hasGone(_to)) return Object().Destroy();
    if (_from) _knots[0]->SetWorldPosition(_from->ToWorld(_position));
    if (_to) _knots[1]->SetWorldPosition(_to->ToWorld(_position));
    const Vec2 a = _knots[0]->WorldPosition().XY(), b = _knots[1]->WorldPosition().XY();
    const float distance = (b - a).Length();
    if (IsHeld()) _length = std::min(_length, distance * _slack);  // it is pulled in
    const float slack = std::max(_length - distance, 0.0f);
    const Vec2 rest = (a + b) * 0.5f - Vec2{0, std::sqrt(slack * (distance + slack)) * 0.6f};
    const float step = std::min(Engine().clock->Delta(), LongestStep);
    _speed += ((rest - _middle) * (IsHeld() ? TautStiffness : _stiffness) - _speed * _damping) * step;
    _middle += _speed * step;
    // It is dragged along when they fall or fly.
    const Vec2 behind = _middle - rest;
    if (const float longest = std::min(_length / 2, LongestLag); behind.Length() > longest) {
        _middle = rest + behind * (longest / behind.Length());
        _speed = {};
    }
    const Vec2 bend = _middle * 2 - (a + b) * 0.5f;  // a curve that runs through the middle
    const auto at = [&](float t) { return a * ((1 - t) * (1 - t)) + bend * (2 * t * (1 - t)) + b * (t * t); };
    for (int i = 0; i < Pieces; ++i) {
        const Vec2 from = at(static_cast<float>(i) / Pieces), to = at(static_cast<float>(i + 1) / Pieces),
                   way = to - from;
        SceneObject& piece = *_pieces[static_cast<size_t>(i)];
        const Vec2 place = (from + to) * 0.5f;
        piece.SetWorldPosition({place.x, place.y, 0});
        piece.SetLocalRotation(std::atan2(way.y, way.x) * 57.29578f);
        piece.SetLocalScale({way.Length() / _segmentLength, 1});
    }
}

}  // namespace vantrel
