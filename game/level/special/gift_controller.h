#pragma once

#include "engine/input/pointer_handler.h"
#include "engine/text/label.h"
#include "engine/ui/image.h"
#include "framework/ui/base_view.h"
#include "game/ground/items/items.h"
#include "game/level/special/gift_records.h"
#include "game/level/special/tile_family.h"

namespace vantrel {

class PopupControllerCore;

/// Chooses what is in a gift. A tier counts from its level on. Empty when the server has named nothing.
Items GenerateSurpriseSurpriseReward(const SurpriseSurprisGameContent& content, int level, Random& random);

/// Shows how many moves are left to reach a gift.
class GiftProgressView : public BaseView, public IPressHandler {
public:
    std::function<void()> OnClick;

    void Init(int movesRequired);
    void SetMovesLeft(int movesLeft);
    void Show();
    void Hide();

    void OnPointerClick(const PointerEvent&) override {
        if (OnClick) OnClick();
    }

private:
    Ref<Image> _progress;
    Ref<Label> _counterText;
    Ref<SceneObject> _stepSource;  ///< a mark between two moves
    float _progressDuration = 0.3f;
    std::vector<Ref<SceneObject>> _steps;
    int _maxMoves = 1;

    BOOST_DESCRIBE_CLASS(GiftProgressView, (BaseView), (), (),
                         (_progress, _counterText, _stepSource, _progressDuration))
};

/// The gift, which lies under other tiles. It belongs to whoever uncovers it within so many moves, and who
/// fails may watch an advertisement to try once more. Each level offers its gift only on the first try.
///
/// It shows itself before play begins, and again for whoever touches its counter.
class GiftController : public TileFamily {
public:
    static constexpr char Grant[] = "gift_tile";  ///< the name under which gifts wait to be paid

    explicit GiftController(const PlayedBoard& field);

    void Prepare() override;
    void Initialize() override;
    void OnTaken(const Move& move) override;
    void OnTurned(const Move& move) override { OnTaken(move); }

    bool IsBusy() const override { return _turn.IsAsked(); }

private:
    void ShowPlace();
    void ClaimIfOpen();
    void Claim();
    Items GenerateReward(const TileItemView& gift) const;
    void Fail();
    void OfferSecondChance();
    void Offer(std::shared_ptr<PopupControllerCore> popup);
    void OnSecondChanceComplete(bool refill);

    Ref<GiftProgressView> _giftProgressView;
    Ref<TileItemView> _giftTile;  ///< while it can still be won
    int _startMoves = 0;
    float _failDelay = 0;
    bool _isOffered = false;  ///< in this play
    bool _secondChanceGranted = false, _pendingRefillResult = false;
};

}  // namespace vantrel
