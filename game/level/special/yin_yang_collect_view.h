#pragma once

#include <functional>

#include "engine/input/pointer_handler.h"
#include "engine/render/particle_system.h"
#include "engine/text/label.h"
#include "framework/ui/base_view.h"

namespace vantrel {

/// Counts the symbols that are collected on a board, after the large symbol with which such a board begins.
class YinYangCollectView : public BaseView, public IPressHandler {
public:
    Ref<SceneObject> _blackPart, _whitePart, _yinYangFull;  ///< of the large symbol
    Ref<SceneObject> _yinYangPrefab;                        ///< the small one that flies
    Ref<ParticleSystem> _fxSpawnTileHit;                    ///< the burst on a tile that it turns
    Ref<SceneObject> _counter, _imgYinYang;
    float _moveInTime = 0.4f;                     ///< of the halves, until they meet
    float _spawnDelay = 0.04f;                    ///< from one small symbol to the next
    float _jumpTime = 0.35f, _jumpHeight = 0.8f;  ///< of each, onto its tile
    float _moveOutTime = 0.35f;                   ///< of the whole symbol, until it is the counter's
    float _animTime = 0.3f;                       ///< in which the counter grows

    std::function<void()> OnClick;

    void UpdateYinYangAmount(int count, int total) {
        _collectedAmountText->SetText(std::to_string(count) + " / " + std::to_string(total));
    }
    void OnPointerDown(const PointerEvent&) override {
        if (OnClick) OnClick();
    }

private:
    Ref<Label> _collectedAmountText;

    BOOST_DESCRIBE_CLASS(YinYangCollectView, (BaseView),
                         (_blackPart, _whitePart, _yinYangFull, _yinYangPrefab, _fxSpawnTileHit, _counter,
                          _imgYinYang, _moveInTime, _spawnDelay, _jumpTime, _jumpHeight, _moveOutTime,
                          _animTime),
                         (), (_collectedAmountText))
};

}  // namespace vantrel
