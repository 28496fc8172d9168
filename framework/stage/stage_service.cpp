#include "framework/stage/stage_service.h"

#include <algorithm>

#include "engine/input/input.h"
#include "framework/flow/mono_service.h"

namespace vantrel {

struct StageTurn::Entry {
    StageRole role;
    std::function<void()> begin, skip;
    bool isOn = false, isSkipped = false;
    float seconds = 0;  ///< that it has been on
};

namespace {

/// Whether a turn may begin while another one is on.
bool GoesWith(StageRole next, StageRole on) {
    if (on == StageRole::Hint) return next != StageRole::Hint;
    return next == StageRole::Ad && on == StageRole::Popup;
}

}  // namespace

void StageTurn::Ask(StageService* stage, StageRole role, std::function<void()> begin,
                    std::function<void()> skip) {
    if (_entry) return;
    const auto entry = std::make_shared<Entry>(Entry{role, std::move(begin), std::move(skip)});
    _entry = entry;
    entry->isOn = !stage;
    if (!stage) return entry->begin();
    stage->_entries.push_back(entry);
    if (stage->MayBegin(*entry)) stage->Begin(entry);
}

bool StageTurn::IsOn() const { return _entry && _entry->isOn; }

void StageService::Initialize() {
    Listen(GetService<MonoService>()->OnUpdate, [this](float seconds) { Update(seconds); });
}

std::vector<std::shared_ptr<StageTurn::Entry>> StageService::Entries() const {
    std::vector<std::shared_ptr<Entry>> entries;
    for (const auto& weak : _entries) {
        if (auto entry = weak.lock()) entries.push_back(std::move(entry));
    }
    return entries;
}

bool StageService::IsFree() const {
    return std::ranges::none_of(Entries(), [](const auto& entry) { return entry->role != StageRole::Hint; });
}

bool StageService::IsCovered() const {
    return std::ranges::any_of(Entries(), [](const auto& entry) {
        return entry->isOn && (entry->role == StageRole::Ad || entry->role == StageRole::Popup);
    });
}

bool StageService::MayBegin(const Entry& entry) const {
    return std::ranges::all_of(Entries(), [&](const auto& other) {
        if (other.get() == &entry) return true;
        return other->isOn ? GoesWith(entry.role, other->role) : entry.role < other->role;
    });
}

void StageService::Begin(const std::shared_ptr<Entry>& entry) {
    entry->isOn = true;
    for (const auto& other : Entries()) {
        if (other != entry && other->isOn && other->role == StageRole::Hint && other->skip)
            std::exchange(other->skip, {})();
    }
    if (const auto begin = std::exchange(entry->begin, {})) begin();
    if (entry->isSkipped && entry->skip) std::exchange(entry->skip, {})();
}

void StageService::CallNext() {
    auto waiting = Entries();
    std::erase_if(waiting, [](const auto& entry) { return entry->isOn; });
    const auto next = std::ranges::min_element(waiting, {}, [](const auto& entry) { return entry->role; });
    if (next == waiting.end()) return;
    const auto isInTheWay = [&](const auto& other) {
        return other->isOn && !GoesWith((*next)->role, other->role);
    };
    if (std::ranges::none_of(Entries(), isInTheWay)) Begin(*next);
}

void StageService::SkipShows() {
    for (const auto& entry : Entries()) {
        if (entry->role != StageRole::Show) continue;
        entry->isSkipped = true;
        if (entry->isOn && entry->skip) std::exchange(entry->skip, {})();
    }
}

void StageService::Update(float seconds) {
    constexpr float longestShow = 20;
    std::erase_if(_entries, [](const auto& entry) { return entry.expired(); });
    if (_entries.empty()) return;
    // The tap that has called a show does not end it.
    const bool isSeen = std::ranges::any_of(Entries(), [](const auto& entry) {
        return entry->role == StageRole::Show && entry->isOn && entry->seconds > 0;
    });
    if (_input.HasAnyInputBegan() && isSeen && !IsCovered()) SkipShows();
    CallNext();
    for (const auto& entry : Entries()) {
        if (!entry->isOn || entry->role != StageRole::Show) continue;
        entry->seconds += seconds;
        if (entry->seconds < longestShow) continue;
        LogError("stage timeout: a show has not ended, so the next one begins");
        std::erase_if(_entries, [&](const auto& other) { return other.lock() == entry; });
    }
}

}  // namespace vantrel
