#include "game/level/match/rack.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "game/level/match/joker_rules.h"

namespace vantrel {

namespace {

using Kind = SpecialTileType;

bool TryMatchSpecialTiles(const GameplayTileData& a, const GameplayTileData& b) {
    if (a.SpecialTileType != b.SpecialTileType) return false;
    return a.SpecialTileType == Kind::Reward ? Rack::TryMatchTiles(a, b)
                                             : KindOf(a.SpecialTileType).MatchesByKind;
}

bool TryMatchYinYangTiles(const GameplayTileData& left, const GameplayTileData& right) {
    return left.SpecialTileType == Kind::Yang && right.SpecialTileType == Kind::Yin;
}

/// Takes from a tile what matters only on the board, such as a ticking bomb.
void ShedBoard(GameplayTileData& tile) {
    if (!tile.IsPlain() && KindOf(tile.SpecialTileType).HasIcon) tile.MakeDefault();
    tile.RemoveSpecialTileEffect(SpecialTileEffect::TickingBomb);
    tile.RemoveSpecialTileEffect(SpecialTileEffect::Water);
}

bool IsAt(const GameplayTileData& tile, std::initializer_list<TileItemState> states) {
    return Contains(states, tile.State);
}

}  // namespace

bool Rack::TryMatchTiles(const GameplayTileData& a, const GameplayTileData& b) {
    const bool areOfOneSort = (a.SpecialTileType == Kind::Reward) == (b.SpecialTileType == Kind::Reward);
    return a.TileType != 0 && a.TileType == b.TileType && areOfOneSort;
}

bool Rack::AreTilesMatch(const GameplayTileData& a, const GameplayTileData& b) {
    return a.IsPlain() && b.IsPlain() ? TryMatchTiles(a, b) : TryMatchSpecialTiles(a, b);
}

bool Rack::MakeSymbol(const GameplayTileData& a, const GameplayTileData& b) {
    return TryMatchYinYangTiles(a, b) || TryMatchYinYangTiles(b, a);
}

void Rack::Prepare(int slotsCount) {
    _tiles.clear();
    _slotsCount = slotsCount;
}

int Rack::TryFindYinYangPositionIndex(const GameplayTileData& tile) const {
    const int count = static_cast<int>(_tiles.size());
    int afterLast = -1;
    for (int i = 0; i < count; ++i) {
        const GameplayTileData& here = *_tiles[static_cast<size_t>(i)];
        if (!here.IsYinYangTile()) continue;
        afterLast = i + 1;
        if (i + 1 < count && TryMatchYinYangTiles(here, *_tiles[static_cast<size_t>(i) + 1])) {
            afterLast = ++i + 1;
            continue;
        }
        if (here.SpecialTileType != tile.SpecialTileType)
            return tile.SpecialTileType == Kind::Yang ? i : i + 1;
    }
    return afterLast;
}

size_t Rack::FindTargetPositionIndex(const GameplayTileData& tile) const {
    if (tile.IsYinYangTile()) {
        if (const int index = TryFindYinYangPositionIndex(tile); index >= 0)
            return static_cast<size_t>(index);
    }
    for (size_t i = _tiles.size(); i-- > 0;) {
        if (TryMatchTiles(*_tiles[i], tile) || TryMatchSpecialTiles(*_tiles[i], tile)) return i + 1;
    }
    return _tiles.size();
}

size_t Rack::Add(const TilePtr& tile) {
    ShedBoard(*tile);
    const std::vector<TilePtr> jokers = GiveTypeToJokers(_tiles, tile);
    const size_t index = Insert(tile, TileItemState::MovingMatching);
    for (const TilePtr& joker : jokers) OnJokerTileReveal.Raise(joker);
    return index;
}

size_t Rack::AddTileInstantly(const TilePtr& tile) {
    ShedBoard(*tile);
    return Insert(tile, TileItemState::Matching);
}

size_t Rack::Insert(const TilePtr& tile, TileItemState state) {
    const size_t index = FindTargetPositionIndex(*tile);
    _tiles.insert(_tiles.begin() + static_cast<std::ptrdiff_t>(index), tile);
    tile->State = state;
    return index;
}

bool Rack::Remove(const GameplayTileData& tile) {
    const int index = GetTileIndex(tile);
    if (index < 0) return false;
    _tiles.erase(_tiles.begin() + index);
    return true;
}

size_t Rack::CountLeaving(size_t count) const {
    const auto areAlike = [](const GameplayTileData& left, const GameplayTileData& right) {
        return TryMatchTiles(left, right) || AreTilesMatch(left, right);
    };
    size_t leaving = 0;
    for (size_t i = 0; i < count; ++i) {
        if (IsAt(*_tiles[i], {TileItemState::ThreeMatched, TileItemState::Destroying})) {
            ++leaving;
        } else if (i + 2 < count && areAlike(*_tiles[i], *_tiles[i + 1]) &&
                   areAlike(*_tiles[i + 1], *_tiles[i + 2])) {
            leaving += 3;
            i += 2;
        }
    }
    return leaving;
}

size_t Rack::SlotOf(size_t index) const {
    const size_t tooMany = _tiles.size() - std::min(_tiles.size(), static_cast<size_t>(_slotsCount));
    return std::min(index - std::min(CountLeaving(index), tooMany), static_cast<size_t>(_slotsCount) - 1);
}

int Rack::GetTileIndex(const GameplayTileData& tile) const {
    const auto found =
        std::ranges::find_if(_tiles, [&](const TilePtr& other) { return other.get() == &tile; });
    return found == _tiles.end() ? -1 : static_cast<int>(found - _tiles.begin());
}

bool Rack::HasAvailableSlots() const {
    return _tiles.size() < static_cast<size_t>(_slotsCount) + CountLeaving(_tiles.size());
}

bool Rack::IsLost() const {
    return _tiles.size() >= static_cast<size_t>(_slotsCount) && CountLeaving(_tiles.size()) == 0 &&
           std::ranges::none_of(_tiles, [](const TilePtr& tile) {
               return IsAt(*tile, {TileItemState::Undefined, TileItemState::MovingBoard,
                                   TileItemState::MovingMatching});
           });
}

std::vector<size_t> Rack::FindSets() const {
    std::vector<size_t> sets;
    int run = 0;
    for (size_t i = 1; i < _tiles.size(); ++i) {
        const auto isHere = [](const GameplayTileData& tile) {
            return IsAt(tile, {TileItemState::MovingMatching, TileItemState::Matching});
        };
        const bool isLike =
            isHere(*_tiles[i - 1]) && isHere(*_tiles[i]) && AreTilesMatch(*_tiles[i - 1], *_tiles[i]);
        run = isLike ? run + 1 : 0;
        if (run < 2) continue;
        sets.push_back(i - 2);
        run = 0;
        ++i;  // the next one begins another three
    }
    return sets;
}

int Rack::SetsCount() const { return static_cast<int>(FindSets().size()); }

bool Rack::WillMatch(SpecialTileType kind) const {
    return std::ranges::any_of(FindSets(),
                               [&](size_t first) { return _tiles[first]->SpecialTileType == kind; });
}

std::vector<TilePtr> Rack::LeftOver() const {
    const std::vector<size_t> sets = FindSets();
    std::vector<TilePtr> left;
    for (size_t i = 0; i < _tiles.size(); ++i) {
        const bool isInSet =
            std::ranges::any_of(sets, [i](size_t first) { return i >= first && i < first + 3; });
        if (_tiles[i]->State == TileItemState::Matching && !isInSet) left.push_back(_tiles[i]);
    }
    return left;
}

bool Rack::IsAtRest() const { return MatchingTiles() == static_cast<int>(_tiles.size()) && SetsCount() == 0; }

int Rack::MatchingTiles() const {
    return static_cast<int>(std::ranges::count_if(
        _tiles, [](const TilePtr& tile) { return tile->State == TileItemState::Matching; }));
}

int Rack::CountAlike(const GameplayTileData& tile) const {
    return static_cast<int>(std::ranges::count_if(_tiles, [&tile](const TilePtr& other) {
        return other.get() != &tile && other->State == TileItemState::Matching && AreTilesMatch(*other, tile);
    }));
}

bool Rack::OnlyJokersLeft() const {
    return std::ranges::all_of(_tiles,
                               [](const TilePtr& tile) { return tile->SpecialTileType == Kind::Joker; });
}

std::vector<std::array<TilePtr, 3>> Rack::TakeTriples() {
    std::vector<std::array<TilePtr, 3>> triples;
    int run = 0;
    for (size_t i = 1; i < _tiles.size(); ++i) {
        const bool areAtRest =
            _tiles[i - 1]->State == TileItemState::Matching && _tiles[i]->State == TileItemState::Matching;
        run = areAtRest && AreTilesMatch(*_tiles[i - 1], *_tiles[i]) ? run + 1 : 0;
        if (run < 2) continue;
        triples.push_back({_tiles[i - 2], _tiles[i - 1], _tiles[i]});
        for (const TilePtr& tile : triples.back()) tile->State = TileItemState::ThreeMatched;
        run = 0;
    }
    return triples;
}

std::vector<std::array<TilePtr, 2>> Rack::TakeYinYangPairs() {
    std::vector<std::array<TilePtr, 2>> pairs;
    for (size_t i = 1; i < _tiles.size(); ++i) {
        const TilePtr &left = _tiles[i - 1], &right = _tiles[i];
        if (left->State != TileItemState::Matching || right->State != TileItemState::Matching) continue;
        if (!MakeSymbol(*left, *right)) continue;
        pairs.push_back({left, right});
        left->State = right->State = TileItemState::ThreeMatched;
    }
    return pairs;
}

std::vector<TilePtr> Rack::RemoveMatchedTiles() {
    std::vector<TilePtr> gone;
    std::ranges::copy_if(_tiles, std::back_inserter(gone),
                         [](const TilePtr& tile) { return tile->State == TileItemState::Destroying; });
    std::erase_if(_tiles, [](const TilePtr& tile) { return tile->State == TileItemState::Destroying; });
    return gone;
}

}  // namespace vantrel
