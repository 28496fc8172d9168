#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "framework/core/base_service.h"

namespace vantrel {

class Input;
class StageService;

/// The kinds of things that are shown. Of those who wait, the first in this list has the next turn.
enum class StageRole {
    Ad,       ///< covers everything. It also comes over an open popup, which waits below it
    Show,     ///< plays by itself and is meant to be seen: a reward that flies, the opening of a board
    Restart,  ///< the game starts anew; before the next popup, as that one would come again after it
    Popup,    ///< for the popup service alone: whoever shows a popup has its turn already
    Hint      ///< comes when there is nothing else, and leaves as soon as there is
};

/// A turn on the stage. It belongs to whoever shows something, and is over when they say so or are gone.
///
///     _turn.Ask(GetService<StageService>(), StageRole::Show,
///               [this] { Fly([this] { _turn.End(); }); },  // now everybody looks
///               [this] { Land(); _turn.End(); });          // the player does not want to wait
class StageTurn {
public:
    StageTurn() = default;
    StageTurn(const StageTurn&) = delete;
    StageTurn& operator=(const StageTurn&) = delete;
    ~StageTurn() { End(); }

    /// Asks for the turn. `begin` is called once, when it has come: at once when nobody is before it. Asking
    /// again before the end changes nothing.
    ///
    /// Without a stage, as in small tests, everybody may begin.
    ///
    /// `skip` is for what can be cut short, and must bring it to its end at once. A show hears it when the
    /// player taps, one that still waits right after its beginning; a hint when something else comes.
    void Ask(StageService* stage, StageRole role, std::function<void()> begin,
             std::function<void()> skip = {});
    void Ask(StageService& stage, StageRole role, std::function<void()> begin,
             std::function<void()> skip = {}) {
        Ask(&stage, role, std::move(begin), std::move(skip));
    }
    void End() { _entry = nullptr; }

    bool IsAsked() const { return _entry != nullptr; }  ///< it waits or is on
    bool IsOn() const;

private:
    friend class StageService;
    struct Entry;
    std::shared_ptr<Entry> _entry;
};

/// The stage: knows who has the player's eyes, and who is next.
///
/// Advertisements, popups, hints and whatever plays by itself ask here for their turn, so that nothing covers
/// a thing that is meant to be seen. Nobody keeps the stage for ever: a show that does not end is ended.
class StageService : public BaseService {
public:
    explicit StageService(const Input& input) : _input(input) {}

    /// Whether nobody is on or waits, hints apart.
    bool IsFree() const;
    /// Whether an advertisement or a popup covers the game: nobody can play then, and clocks stand.
    bool IsCovered() const;
    /// Brings shows that are on to their end, and those that wait right after their beginning.
    void SkipShows();

protected:
    void Initialize() override;

private:
    friend class StageTurn;
    using Entry = StageTurn::Entry;

    void Update(float seconds);
    bool MayBegin(const Entry& entry) const;
    void Begin(const std::shared_ptr<Entry>& entry);
    void CallNext();
    /// The turns that are not over, in the order in which they were asked for.
    std::vector<std::shared_ptr<Entry>> Entries() const;

    const Input& _input;
    std::vector<std::weak_ptr<Entry>> _entries;
};

}  // namespace vantrel
