#pragma once

#include <memory>
#include <string>

#include "engine/base/math.h"
#include "framework/core/base_service.h"

struct SDL_Cursor;

namespace vantrel {

class AssetSource;
class Input;

/// How a mouse looks. Each picture may be missing; its hotspot is the pixel that points.
struct ExtendedButtonConfig : BaseCommonServiceConfig {
    std::string ArrowCursor;
    Vec2i ArrowCursorHotspot;
    std::string HandCursor;
    Vec2i HandCursorHotspot;
};
BOOST_DESCRIBE_STRUCT(ExtendedButtonConfig, (BaseCommonServiceConfig),
                      (ArrowCursor, ArrowCursorHotspot, HandCursor, HandCursorHotspot))

/// Shows the mouse as a hand over buttons and toggles that can be pressed, and as an arrow elsewhere.
class PointerCursor : public ConfiguredService<ExtendedButtonConfig> {
public:
    PointerCursor(const Input& input, AssetSource& assets) : _input(input), _assets(assets) {}

protected:
    void Initialize() override;

private:
    void Refresh();
    bool IsOverButton() const;
    std::shared_ptr<SDL_Cursor> Make(const std::string& picture, Vec2i hotspot) const;

    const Input& _input;
    AssetSource& _assets;
    std::shared_ptr<SDL_Cursor> _arrow, _hand;
    bool _isHand = false;
};

}  // namespace vantrel
