#include "engine/render/particle_system.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/render/draw_list.h"
#include "engine/scene/scene.h"

namespace vantrel {

void ParticleSystem::OnEnable() {
    if (_playOnEnable) Start();  // systems below it start by themselves
}

void ParticleSystem::OnDisable() {
    _isFlowing = false;
    _living = 0;
    for (Particle& particle : _particles) particle.life = 0;
}

void ParticleSystem::StartAll(const SceneObject& object) {
    if (auto* system = object.Get<ParticleSystem>(); system && system->IsActive()) system->Start();
    for (const auto& child : object.Children()) StartAll(*child);
}

void ParticleSystem::Start() {
    _isFlowing = _rate > 0;
    _flowTime = _owed = 0;
    Emit(_burst);
}

void ParticleSystem::Emit(int count) {
    for (size_t i = 0; count > 0; ++i) {
        if (i == _particles.size()) _particles.emplace_back();
        if (_particles[i].life > 0) continue;
        Born(_particles[i]);
        --count;
    }
}

void ParticleSystem::Born(Particle& particle) {
    Random& random = *Engine().decoration;
    const auto between = [&](Vec2 range) { return random.Range(range.x, range.y); };
    const float angle = (_direction + random.Range(-_spread / 2, _spread / 2)) * 0.0174532925f;
    particle.position = {random.Range(-_area.x, _area.x), random.Range(-_area.y, _area.y)};
    particle.velocity = Vec2{std::cos(angle), std::sin(angle)} * between(_speed);
    if (_inWorld) {
        particle.position = Object().ToWorld(particle.position);
        particle.velocity = Object().World().Direction(particle.velocity);
    }
    particle.rotation = _spin == Vec2{} ? 0 : random.Range(0.0f, 360.0f);
    particle.spin = between(_spin);
    particle.size = between(_size);
    particle.life = particle.startLife = std::max(between(_life), 0.01f);
    particle.sprite = static_cast<uint32_t>(random.Range(0, 1 << 16));
    particle.phase = random.Range(0.0f, 6.28f);
    ++_living;
}

void ParticleSystem::OnUpdate() {
    const float delta = Engine().clock->Delta();
    if (_isFlowing) {
        _owed += _rate * delta;
        Emit(static_cast<int>(_owed));
        _owed -= std::floor(_owed);
        _flowTime += delta;
        if (_duration > 0 && _flowTime >= _duration) _isFlowing = false;
    }
    if (_living == 0) return;
    _living = 0;
    const float kept = std::max(1 - _drag * delta, 0.0f);
    for (Particle& particle : _particles) {
        if (particle.life <= 0) continue;
        particle.life -= delta;
        particle.velocity = (particle.velocity + _gravity * delta) * kept;
        particle.position += particle.velocity * delta;
        particle.rotation += particle.spin * delta;
        _living += particle.life > 0;
    }
}

const Sprite* ParticleSystem::Picture(const Particle& particle, float age) const {
    const size_t count = _sprites.size();
    if (_cycles <= 0) return _sprites[particle.sprite % count];
    return _sprites[static_cast<size_t>(std::max(age, 0.0f) * static_cast<float>(_cycles) *
                                        static_cast<float>(count)) %
                    count];
}

void ParticleSystem::Draw(DrawList& list, Color color) {
    if (_living == 0 || _sprites.empty()) return;
    const Affine space = _inWorld ? Affine{} : Object().World();
    for (const Particle& particle : _particles) {
        if (particle.life <= 0) continue;
        const float age = 1 - particle.life / particle.startLife;
        const Sprite* sprite = Picture(particle, age);
        if (!sprite) continue;
        Color tint = color * Lerp(Color{}, _endColor, age);
        if (!_colors.empty()) tint = tint * _colors[particle.sprite / 7 % _colors.size()];
        if (age < _fadeIn) tint.a *= age / _fadeIn;
        if (1 - age < _fadeOut) tint.a *= (1 - age) / _fadeOut;

        Vec2 position = particle.position;
        if (_sway.x != 0) {
            position.x +=
                std::sin(particle.phase + (particle.startLife - particle.life) * _sway.y * 6.28f) * _sway.x;
        }
        const float size = particle.size * Lerp(_sizeOverLife.x, _sizeOverLife.y, age);
        const Vec2 half{size / 2, size / 2 * sprite->size.y / sprite->size.x};
        list.AddSprite(*sprite, space * Affine::Of(position, particle.rotation, {1, 1}), {-half, half},
                       PackColor(tint, _isLight));
    }
}

}  // namespace vantrel
