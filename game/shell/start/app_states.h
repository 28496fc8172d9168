#pragma once

#include "framework/flow/operations_queue.h"
#include "framework/states/fsm_state.h"

namespace vantrel {

class LobbyController;

/// Gets the game ready: the player's record, the sign-in, the server's settings, and what each feature needs.
/// Then the lobby comes.
class LoginState : public FSMState {
protected:
    void OnStateEnter(Done onComplete) override;

private:
    void StartLogin();
    void AddSteps(OperationsQueue& queue);
    void AddSignIn(OperationsQueue& queue);
    void AddSettings(OperationsQueue& queue);
    void AddContent(OperationsQueue& queue);
    template <class TFeature>
    OperationsQueue::Operation Load(void (TFeature::*operation)(Done)) const;
    void CheckForNewAppVersion(Done done);
    void ShowPrivacyPolicy();
    void OnLoginComplete(const Result& result);
    /// Offers to begin anew when the player's record can't be read.
    void OfferNewBeginning();

    OperationsQueue::Ptr _queue;
    Done _onStateInitialized, _onPrivacyAcceptedCallback;
    bool _opRunning = false, _privacyAccepted = false, _isUpdateRequired = false;
    Subscription _loginClick;
};

/// Shows the lobby, which is built once and kept.
class LobbyState : public FSMState {
public:
    ~LobbyState() override;

    bool ClosePopupsOnEnter() const override;
    /// Not before what the player has won is there, and not below a popup, which may be a game.
    bool CanBeInterrupted() const override;

protected:
    void OnStateEnter(Done onComplete) override;
    void OnStateReady(const Result& result) override;
    void OnStateExit() override;
    void HandleBackButton() override;

private:
    std::shared_ptr<LobbyController> _lobbyController;
};

/// Plays levels, one after the other, on a screen that is made anew each time.
class GameplayState : public FSMState {
public:
    bool CanBeInterrupted() const override { return false; }

protected:
    void OnStateEnter(Done onComplete) override;
    void OnStateReady(const Result& result) override;
    void HandleBackButton() override;

private:
    bool _firstEntry = true;  ///< of this run
};

}  // namespace vantrel
