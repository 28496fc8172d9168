#pragma once

#include <span>
#include <vector>

#include "engine/render/drawable.h"
#include "engine/scene/links.h"

namespace vantrel {

/// Many small pictures that are born, fly and fade: petals, sparks, coins on their way.
///
/// A particle keeps its index while it lives, so other code can steer it by changing it in each frame.
class ParticleSystem : public Drawable {
public:
    struct Particle {
        Vec2 position, velocity;  ///< in the system's space
        float rotation = 0, spin = 0;
        float size = 0;
        float life = 0, startLife = 0;  ///< seconds left and seconds given; no life left means a free place
        uint32_t sprite = 0;
        float phase = 0;  ///< of its sway
    };

    /// Lets a burst of particles fly, and the flow if there is one; also for all systems below.
    void Play() { StartAll(Object()); }
    /// Ends the flow. Particles that live go on.
    void Stop() { _isFlowing = false; }
    void Emit(int count);
    int Living() const { return _living; }
    bool IsAlive() const { return _living > 0 || _isFlowing; }
    std::span<Particle> Particles() { return _particles; }

    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;
    Box LocalBounds() const override { return {}; }
    void Draw(DrawList& list, Color color) override;

    std::vector<const Sprite*> _sprites;  ///< each has one of them by chance
    int _cycles = 0;                      ///< or else, how often each runs through all of them in its life
    bool _playOnEnable = true;
    int _burst = 0;
    float _rate = 0;                       ///< particles a second
    float _duration = 0;                   ///< of the flow; 0 for ever
    Vec2 _life{1, 1};                      ///< seconds, from and to
    Vec2 _speed{1, 1};                     ///< units a second, from and to
    float _direction = 90, _spread = 360;  ///< degrees
    Vec2 _area;                            ///< half the box in which they are born
    Vec2 _gravity;
    float _drag = 0;  ///< share of the speed lost in a second
    Vec2 _size{0.3f, 0.3f};
    Vec2 _sizeOverLife{1, 1};               ///< factor at birth and at the end
    Vec2 _spin;                             ///< degrees a second, from and to
    Vec2 _sway;                             ///< how wide they swing, and how often a second
    float _fadeIn = 0.1f, _fadeOut = 0.4f;  ///< shares of the life
    std::vector<Color> _colors;             ///< one of these for each; white without any
    Color _endColor;                        ///< the tint that they take on until their end
    bool _isLight = false;                  ///< adds its colour to what lies behind
    bool _inWorld = false;                  ///< they stay behind when the system moves

private:
    void Start();
    static void StartAll(const SceneObject& object);
    void Born(Particle& particle);
    const Sprite* Picture(const Particle& particle, float age) const;

    std::vector<Particle> _particles;
    int _living = 0;
    bool _isFlowing = false;
    float _flowTime = 0, _owed = 0;

    BOOST_DESCRIBE_CLASS(ParticleSystem, (Drawable),
                         (_sprites, _cycles, _playOnEnable, _burst, _rate, _duration, _life, _speed,
                          _direction, _spread, _area, _gravity, _drag, _size, _sizeOverLife, _spin, _sway,
                          _fadeIn, _fadeOut, _colors, _endColor, _isLight, _inWorld),
                         (), ())
};

}  // namespace vantrel
