#include "game/events/jigsaw/puzzle_event_feature.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/debugger.h"
#include "game/events/jigsaw/puzzle_popup.h"
#include "game/events/jigsaw/puzzle_progress_popup.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/level/play/gameplay_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

/// Of pieces: the first puzzle has 1, 2, 3 …, the second 101, 102, 103 …
constexpr int PuzzlePieceIdConst = 100;
constexpr char PuzzleTileKey[] = "displayPuzzleTile";

int GetPuzzlePieceId(int puzzle, int piece) { return puzzle * PuzzlePieceIdConst + piece + 1; }

std::optional<size_t> PlaceOf(const std::string& name, const std::vector<std::string>& names) {
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? std::nullopt : std::optional(static_cast<size_t>(found - names.begin()));
}

}  // namespace

PuzzleEventFeature::PuzzleEventFeature()
    : LiveEventOf({.offers = &AdPlacementsData::fragmentsOfClarity,
                   .MilestoneCompleteEventName = BIAnalyticsEvent::puzzle_complete,
                   .interstitial = InterstitialPlacement::RewardFragments,
                   .avatar = AvatarRuleKind::PuzzleRule,
                   .AnnouncePopupAsset = "PuzzleAnnouncementPopup",
                   .InfoPopup = "PuzzleInfoPopup",
                   .EventEndedPopup = {"PuzzleEventEnded", "PuzzleEventEndedPopup"},
                   .announcementShown = "puzzle_announcement_shown",
                   .endShown = "puzzle_event_over_shown",
                   .EventSuffix = "",
                   .wantsAnAnswer = true},
                  &PuzzleEventSettings::fragmentsOfClarity) {}

void PuzzleEventFeature::Initialize() {
    auto* gameplay = GetFeature<GameplayFeature>();
    Listen(gameplay->OnLevelBuilt, [this](GameplayLevel& level) { HidePiece(level); });
    Listen(gameplay->OnBoardChanged, [this, gameplay](size_t board) {
        if (!_hiddenPiece.tile || board != _hiddenPiece.board) return;
        _hiddenPiece.hasAppeared = true;
        Remember(PuzzleTileKey, gameplay->CurrentLevel());
    });
    Listen(gameplay->OnSendEgsEvent, [this](Value::Map& properties) {
        const bool isAvailable = _hiddenPiece.hasAppeared;
        properties.emplace_back("puzzlepiece_available", isAvailable);
        properties.emplace_back("puzzlepiece_collected",
                                isAvailable && _hiddenPiece.tile->State >= TileItemState::Exposed);
    });
    Listen(gameplay->OnLevelEnded, [this](bool isWon) {
        _pieceOfLastLevel = -1;
        if (std::exchange(_hiddenPiece, {}).hasAppeared && isWon) GivePuzzleRewardIfAvailable();
    });
    auto* pieces = GetFeature<PuzzlePieceItemFeature>();
    pieces->ChooseMissingPiece = [this] { return GetRandomPuzzlePieceId(); };
    Listen(pieces->OnDepositComplete, [this] { OnStateUpdated.Raise(); });
}

void PuzzleEventFeature::FetchPuzzleData(Done onComplete) {
    GetService<AssetBundlesService>()->LoadRecord<PuzzleEventConfiguration>(
        "config", "PuzzleEventConfiguration", "",
        [this, onComplete](const ResultOf<PuzzleEventConfiguration>& config) {
            _pictures = config.Data._puzzles;
            std::erase(_pictures, "");
            // Only a damaged record has a cycle without pictures. It begins anew.
            if (State().eventPuzzleNames.empty()) State().endTime = 0;
            UpdateCycle();
            Report(onComplete, config);
        });
}

PuzzleEventStateNew& PuzzleEventFeature::State() const {
    return GetFeature<UserStateFeature>()->Part<PuzzleEventRecord>().puzzleEventData;
}

LiveEventFeature::Cycle PuzzleEventFeature::Record() const {
    return {State().endTime, State().doubleRewardsUsed};
}

bool PuzzleEventFeature::HasMilestones() const {
    return Settings() && !Settings()->puzzles.empty() && !_pictures.empty();
}

void PuzzleEventFeature::CheckSettings() { CheckSteps(&PuzzleEventGameContent::puzzles); }

int PuzzleEventFeature::PuzzlesCount() const { return static_cast<int>(State().eventPuzzleNames.size()); }
int PuzzleEventFeature::CurrentPuzzle() const {
    return static_cast<int>(State().completedPuzzleNames.size());
}

const std::string& PuzzleEventFeature::PictureOf(int puzzle) const {
    return State().eventPuzzleNames[static_cast<size_t>(puzzle)];
}

const std::string& PuzzleEventFeature::PictureToShow(int puzzle) const {
    const std::string& picture = PictureOf(puzzle);
    if (GetService<AssetBundlesService>()->AssetExists(picture)) return picture;
    const auto other = std::ranges::find_if(
        _pictures, [this](const auto& name) { return !Contains(State().eventPuzzleNames, name); });
    return other == _pictures.end() ? picture : *other;
}

void PuzzleEventFeature::LoadPuzzle(int puzzle, PuzzleView& view) const {
    const std::string& picture = PictureToShow(puzzle);
    if (view.Show(picture, PiecesOf(puzzle))) return;
    GetService<AssetBundlesService>()->LoadSprite(
        picture, [picture, shown = Ref<PuzzleView>(view)](const ResultOf<const Sprite*>& sprite) {
            if (!sprite.Success()) return Debugger::LogError("Failed to load a puzzle ", picture + "!");
            if (shown) shown->SetPicture(picture, *sprite.Data);
        });
}

/// The settings of a puzzle, or of the last one if there are fewer now: the server may have shortened the
/// list while a closing window still asks.
const PuzzleGc& PuzzleEventFeature::SettingsOf(int puzzle) const {
    static const PuzzleGc none;
    if (!HasMilestones()) return none;
    const auto& puzzles = Settings()->puzzles;
    return puzzles[std::min(static_cast<size_t>(puzzle), puzzles.size() - 1)];
}

std::vector<MilestoneReward> PuzzleEventFeature::Track() const {
    std::vector<MilestoneReward> track;
    for (int i = 0; i < PuzzlesCount(); ++i)
        track.push_back({SettingsOf(i).reward, SettingsOf(i).rewardImageName});
    return track;
}

/// The server may have made the puzzle smaller since. Pieces that it had before then stand for missing ones,
/// so that none is lost.
std::vector<bool> PuzzleEventFeature::PiecesOf(int puzzle) const {
    std::vector<bool> pieces(
        static_cast<size_t>(std::clamp(SettingsOf(puzzle).pieceCount, 1, PuzzlePieceIdConst)));
    int others = 0;
    for (const PuzzlePieceItem& held :
         GetFeature<UserStateFeature>()->UserStateData()->currencyData.puzzlePieces) {
        const int piece = held._id - GetPuzzlePieceId(puzzle, 0);
        if (piece < 0 || piece >= PuzzlePieceIdConst) continue;
        if (piece < std::ssize(pieces))
            pieces[static_cast<size_t>(piece)] = true;
        else
            ++others;
    }
    for (; others > 0 && Contains(pieces, false); --others) *std::ranges::find(pieces, false) = true;
    return pieces;
}

bool PuzzleEventFeature::IsCurrentPuzzleCompleted() const {
    if (!HasMilestones() || AreEventPuzzlesCompleted()) return false;
    const std::vector<bool> pieces = PiecesOf(CurrentPuzzle());
    return !Contains(pieces, false);
}

int PuzzleEventFeature::GetRandomPuzzlePieceId() const {
    if (!IsActive()) return -1;
    for (int puzzle = CurrentPuzzle(); puzzle < PuzzlesCount(); ++puzzle) {
        const std::vector<bool> pieces = PiecesOf(puzzle);
        std::vector<int> missing;
        for (size_t i = 0; i < pieces.size(); ++i) {
            if (!pieces[i]) missing.push_back(GetPuzzlePieceId(puzzle, static_cast<int>(i)));
        }
        if (missing.empty()) continue;
        Random& random = *GetService<ControllerFactory>()->GetScene().Engine().random;
        return random.GetRandom(missing);
    }
    return -1;
}

/// The piece lies below everything else in the middle of the board, the second one where there are several.
/// Each level has one only on the first try.
void PuzzleEventFeature::HidePiece(GameplayLevel& level) {
    constexpr int lowestLayer = -100;
    _hiddenPiece = {};
    if (Remembered(PuzzleTileKey) == GetFeature<GameplayFeature>()->CurrentLevel() ||
        GetRandomPuzzlePieceId() < 0)
        return;
    const size_t index = level.BoardsList.size() > 1 ? 1 : 0;
    auto& tiles = level.BoardsList[index].TilesList;
    TileData data;
    for (const TilePtr& tile : tiles) data.Id = std::max(data.Id, tile->Id + 1);
    data.SpecialTileType = SpecialTileType::Puzzle;
    data.TileSize = BigTileSize;
    data.Position = {-BigTileSize.x / 2, -BigTileSize.y / 2};
    data.Layer = lowestLayer;
    data.IsFixed = true;
    _hiddenPiece = {std::make_shared<GameplayTileData>(data.Id, data, 0), index, false};
    tiles.push_back(_hiddenPiece.tile);
}

/// Does not save: that happens when a level is won, together with the number of the next one.
void PuzzleEventFeature::GivePuzzleRewardIfAvailable() {
    const int number = GetRandomPuzzlePieceId();
    if (number < 0) return;
    Items piece;
    piece._puzzlePieces = {{1, number}};
    GetService<InventoryService>()->Deposit(piece);
    _pieceOfLastLevel = number;
    _unseenOnBoard.push_back(number);
    _unseenInLobby.push_back(number);
}

std::vector<int> PuzzleEventFeature::TakeFrom(std::vector<int>& pieces, int puzzle) const {
    const auto count = static_cast<int>(PiecesOf(puzzle).size());
    std::vector<int> taken;
    std::erase_if(pieces, [&](int number) {
        const int piece = number - GetPuzzlePieceId(puzzle, 0);
        const bool isOfPuzzle = 0 <= piece && piece < PuzzlePieceIdConst;
        if (isOfPuzzle && piece < count) taken.push_back(piece);
        return isOfPuzzle;
    });
    return taken;
}

void PuzzleEventFeature::ClaimPuzzleReward(const PackageViewV2* from, std::function<void()> onReceived) {
    if (!IsActive() || !IsCurrentPuzzleCompleted()) return;
    TryDepositRewardWithDoubleOption(
        FromGameContentItems(SettingsOf(CurrentPuzzle()).reward), from,
        [this] { CompleteCurrentPuzzleAndSetNew(); }, std::move(onReceived));
    OnStateUpdated.Raise();
}

void PuzzleEventFeature::CompleteCurrentPuzzleAndSetNew() {
    State().completedPuzzleNames.push_back(PictureOf(CurrentPuzzle()));
    SetNewPuzzle();
}

/// The last puzzle of a cycle is followed by the picture with which the next cycle will begin.
void PuzzleEventFeature::SetNewPuzzle() {
    PuzzleEventStateNew& state = State();
    const std::string& completed = state.completedPuzzleNames.back();
    const auto place = PlaceOf(completed, _pictures);
    if (place) state.lastCompletedCommonPuzzleName = completed;
    if (!AreEventPuzzlesCompleted()) {
        state._currentPuzzleName = PictureOf(CurrentPuzzle());
    } else {
        const auto last = place ? place : PlaceOf(state.lastCompletedCommonPuzzleName, _pictures);
        state._currentPuzzleName = _pictures[last ? (*last + 1) % _pictures.size() : 0];
    }
}

/// If the last puzzle was complete, it counts as done, although nobody has fetched its reward.
void PuzzleEventFeature::OnCycleEnded(const CycleEnd& end) {
    if (end.availableReward.Any()) State().completedPuzzleNames.push_back(State()._currentPuzzleName);
}

/// A picture that was not completed in the last cycle comes again, from its first piece on.
void PuzzleEventFeature::BeginCycle() {
    PuzzleEventStateNew& state = State();
    if (PlaceOf(state._currentPuzzleName, state.completedPuzzleNames)) SetNewPuzzle();
    const auto current = PlaceOf(state._currentPuzzleName, _pictures),
               last = PlaceOf(state.lastCompletedCommonPuzzleName, _pictures);
    size_t next = current ? *current : last ? *last + 1 : 0;
    state.eventPuzzleNames.clear();
    state.completedPuzzleNames.clear();
    GetFeature<UserStateFeature>()->UserStateData()->currencyData.puzzlePieces.clear();
    _unseenOnBoard.clear();
    _unseenInLobby.clear();
    for (const PuzzleGc& puzzle : Settings()->puzzles)
        state.eventPuzzleNames.push_back(puzzle.puzzleName.empty() ? _pictures[next++ % _pictures.size()]
                                                                   : puzzle.puzzleName);
    state._currentPuzzleName = state.eventPuzzleNames[0];
}

Value::Map PuzzleEventFeature::DetailsOfReward() const {
    return {{"puzzle_name", PictureOf(CurrentPuzzle())}, {"puzzle_number", CurrentPuzzle() + 1}};
}

/// The reports have the picture under another key once the cycle is over.
CycleEnd PuzzleEventFeature::HowItEnds() const {
    if (!IsCurrentPuzzleCompleted()) return {};
    return {.availableReward = FromGameContentItems(SettingsOf(CurrentPuzzle()).reward),
            .details = Value::Map{{"puzzle_id", PictureOf(CurrentPuzzle())},
                                  {"puzzle_number", CurrentPuzzle() + 1}}};
}

std::optional<LossWarning> PuzzleEventFeature::WarnOfLoss() const {
    if (!_hiddenPiece.hasAppeared) return std::nullopt;
    return LossWarning{"icon_puzzle", {}};
}

std::optional<MilestoneProgressData> PuzzleEventFeature::TryGetMilestoneProgress() const {
    if (!IsActive() || AreEventPuzzlesCompleted()) return std::nullopt;
    const std::vector<bool> pieces = PiecesOf(CurrentPuzzle());
    const int count = static_cast<int>(pieces.size());
    const int newPiece = _pieceOfLastLevel - GetPuzzlePieceId(CurrentPuzzle(), 0);
    const int added = 0 <= newPiece && newPiece < count ? 1 : 0;
    return MilestoneProgressData{.Icon = "icon_puzzle",
                                 .Current = static_cast<int>(std::ranges::count(pieces, true)) - added,
                                 .Target = count,
                                 .Update = added,
                                 .Reward = FromGameContentItems(SettingsOf(CurrentPuzzle()).reward)};
}

void PuzzleEventFeature::ShowEventPopup(PopupDisplayMode mode) {
    Show(GetService<ControllerFactory>()->Create<PuzzlePopupController>(), mode, TouchBeside::DoesNothing);
}

void PuzzleEventFeature::ShowPuzzleProgressPopup() {
    Show(GetService<ControllerFactory>()->Create<PuzzleProgressPopupController>(),
         PopupDisplayMode::OnTopShowPrevious, TouchBeside::Closes);
}

LobbyProgress PuzzleEventFeature::GetLobbyProgress() const {
    if (AreEventPuzzlesCompleted()) return {1, 1, 0, ""};
    const std::vector<bool> pieces = PiecesOf(CurrentPuzzle());
    const auto all = static_cast<float>(pieces.size()),
               now = static_cast<float>(std::ranges::count(pieces, true));
    std::vector<int> unseen = _unseenInLobby;
    const auto gained = static_cast<int>(TakeFrom(unseen, CurrentPuzzle()).size());
    return {(now - static_cast<float>(gained)) / all, now / all, gained, ""};
}

std::vector<TesterCommand> PuzzleEventFeature::Commands() {
    return {{"add_pp", "N: that many puzzle pieces", [this](const std::string& amount) {
                 constexpr int most = 1000;  // and none for what is no number
                 for (int i = std::min(std::atoi(amount.c_str()), most); i > 0; --i) GivePuzzleRewardCheat();
             }}};
}

}  // namespace vantrel
