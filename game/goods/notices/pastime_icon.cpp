#include "game/goods/notices/pastime_icon.h"

#include "framework/states/fsm.h"
#include "game/goods/notices/lobby_button.h"
#include "game/goods/rewards/reward_text.h"
#include "game/ground/states/state_ids.h"

namespace vantrel {

void PastimeIconController::OnViewLoaded() {
    IPastime* pastime = FindPastime();
    Listen(View()->_button, [pastime] { pastime->OnLobbyIconClick(); });
    Listen(pastime->OnStateUpdated, [this] { UpdateState(); });
    Listen(GetService<ClientFSM>()->OnStateChange, [this](FSMState& state) {
        if (state.Is(StateId::Lobby)) UpdateState();
    });
    UpdateState();
}

void PastimeIconController::UpdateState() {
    constexpr int64_t longestInFull = 1000;  // there is little room
    PastimeIconView& view = *View();
    const PastimeSign sign = FindPastime()->Sign();
    view.Object().SetActive(sign.isShown);
    view._timerText->StopTime();
    if (!sign.isShown) return;
    view._textTag->SetActive(!sign.text.empty());
    view._text->Translate(sign.text);
    view._countTag->SetActive(sign.count > 0);
    view._count->SetText(FormatCurrencyDefault(sign.count, longestInFull));
    if (view._completedTick) view._completedTick->SetActive(sign.isDone);
    StandBack(view.Object(), sign.isDone);
    if (view._iconAnimationIdle) view._iconAnimationIdle->SetBool("Idle", sign.isWaiting);
    view._timerText->Object().SetActive(sign.secondsLeft > 0);
    if (sign.secondsLeft > 0)
        view._timerText->SetTime(sign.secondsLeft + 1, WhileAlive([this] { UpdateState(); }));
    OnSignShown();
}

}  // namespace vantrel
