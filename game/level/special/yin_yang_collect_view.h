#pragma once

#include <functional>

#include "engine/input/pointer_handler.h"
#include "engine/text/label.h"
#include "framework/ui/base_view.h"

namespace vantrel {

/// Counts the symbols that are collected on a board, after the large symbol with which such a board begins.
class YinYangCollectView : public BaseView, public IPressHandler {
public:
    Ref<SceneObject> _blackPart, _whitePart, _yinYangFull;  ///< of the large symbol
    Ref<SceneObject> _yinYangPrefab;                        ///< the small one that flies
    Ref<SceneObject> _counter, _imgYinYang;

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
                         (_blackPart, _whitePart, _yinYangFull, _yinYangPrefab, _counter, _imgYinYang), (),
                         (_collectedAmountText))
};

}  // namespace vantrel
