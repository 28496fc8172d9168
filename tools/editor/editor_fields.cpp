/*
 * Turns a level document into lists of fields for a panel, each with its present value and a
 * function that writes a new one back. `Fields` collects them for one type of record: one accessor
 * serves both to read the sample and to change the records that the edit function hands over. The
 * values are copies, so a list has to be fetched again after a change. The setters keep a
 * reference to the document, which has to outlive them.
 */
#include "tools/editor/editor_fields.h"

#include <algorithm>
#include <sstream>

#include "engine/base/lower_case.h"
#include "game/level/levels/gameplay_level.h"
#include "tools/editor/level_document.h"

namespace vantrel {

namespace {

/// Fields of one record, each with how to read it and how to write it into all that are edited.
template <class T>
class Fields {
public:
    using Edit = std::function<void(const std::string& what, const std::function<void(T&)>&)>;

    // The record is needed just while fields are being added. The setters copy the edit function,
    // the filter and the accessor, so they still work when this object is gone.
    Fields(const T& record, Edit edit) : _record(record), _edit(std::move(edit)) {}

    template <class Get>
    EditorField& Number(std::string name, int min, int max, Get get) {
        EditorField field{.Name = std::move(name), .Kind = FieldKind::Number, .Min = min, .Max = max};
        // The accessor takes a record that can be changed, since the setter writes through it.
        // Here it is used for reading, which is why the cast does no harm.
        field.Value = static_cast<int>(get(const_cast<T&>(_record)));
        // The filter is copied now, so a later change of `IsFor` affects the fields that are added
        // after it and not this one. The value is stored as it comes: keeping it between `Min` and
        // `Max` is up to the caller.
        field.Set = [edit = _edit, isFor = IsFor, get, what = field.Name](int value) {
            edit(what, [&](T& record) {
                if (!isFor(record)) return;
                auto& place = get(record);
                // The member may be a bool or an enum as well as an int, so the number is cast to
                // whatever the accessor gives.
                place = static_cast<std::remove_reference_t<decltype(place)>>(value);
            });
        };
        // The reference leads into the list and holds until the next field is added.
        return list.emplace_back(std::move(field));
    }
    template <class Get>
    void Switch(std::string name, Get get) {
        Number(std::move(name), 0, 1, get).Kind = FieldKind::Switch;
    }
    template <class Get>
    void Choice(std::string name, int min, std::vector<std::string> choices, Get get) {
        // The last value follows from the number of words: three words from 1 on give 1 to 3. The
        // words may be moved away only after they have been counted.
        EditorField& field = Number(std::move(name), min, min + static_cast<int>(choices.size()) - 1, get);
        field.Kind = FieldKind::Choice;
        field.Choices = std::move(choices);
    }
    /// `read` gives none for an invalid text.
    template <class TValue>
    void Text(std::string name, std::string text, std::string help, TValue T::*member,
              std::optional<TValue> (*read)(const std::string&)) {
        EditorField field{.Name = std::move(name), .Kind = FieldKind::Text, .Text = std::move(text)};
        field.Help = std::move(help);
        field.SetText = [edit = _edit, isFor = IsFor, member, read,
                         what = field.Name](const std::string& typed) {
            const std::optional<TValue> value = read(typed);
            bool isTaken = false;
            // True as soon as one record has passed the filter. It is captured by reference, so
            // the edit function has to call this before it returns.
            const auto take = [&](T& record) {
                if (!isFor(record)) return;
                record.*member = *value;
                isTaken = true;
            };
            // An invalid text doesn't reach the document at all.
            if (value) edit(what, take);
            return isTaken;
        };
        list.push_back(std::move(field));
    }

    // Open to callers, which add fields here whose setters don't fit the pattern of one member per
    // field.
    std::vector<EditorField> list;
    /// Which of the edited records the next fields are for. All of them, unless this is changed.
    std::function<bool(const T&)> IsFor = Everyone;
    static bool Everyone(const T&) { return true; }

private:
    const T& _record;
    const Edit _edit;
};

// Gives "3 5" for 3 and 5, which `ReadNumbers` takes back.
std::string JoinNumbers(const std::vector<int>& numbers) {
    std::string text;
    for (const int number : numbers) text += (text.empty() ? "" : " ") + std::to_string(number);
    return text;
}

/// Reads "3, 5" or "3 5". None for anything else than numbers.
std::optional<std::vector<int>> ReadNumbers(const std::string& text) {
    std::string spaced = text;
    std::ranges::replace(spaced, ',', ' ');
    std::istringstream words(spaced);
    std::vector<int> numbers;
    for (int number = 0; words >> number;) numbers.push_back(number);
    // The loop ends at the first word that isn't a number. After "3 5" that is the end of the
    // text, but in "3 peaches" letters are left, so the whole text is refused. An empty text gives
    // an empty list.
    return words.eof() ? std::optional(numbers) : std::nullopt;
}

/// "3, 1 Key 2": how many of which kind, and which variation of it.
std::string WriteContent(const std::vector<GoodyBagTiles>& content) {
    std::string text;
    for (const GoodyBagTiles& tiles : content) {
        text += (text.empty() ? "" : ", ") + std::to_string(tiles.TilesCount);
        // Plain tiles are written as a bare count, and a variation of 0 is left out.
        if (tiles.SpecialTileType != SpecialTileType::Undefined)
            text += std::string(" ") + KindOf(tiles.SpecialTileType).Name;
        if (tiles.SpecialTileVariation) text += " " + std::to_string(tiles.SpecialTileVariation);
    }
    return text;
}

// Reads what `WriteContent` writes, part by part between the commas. One bad part refuses the
// whole text, and an empty text gives empty content.
std::optional<std::vector<GoodyBagTiles>> ReadContent(const std::string& text) {
    constexpr int most = 100;
    std::vector<GoodyBagTiles> content;
    std::istringstream parts(text);
    for (std::string part; std::getline(parts, part, ',');) {
        std::istringstream words(part);
        GoodyBagTiles tiles;
        std::string name;
        // Refuses "five", which has no count, as well as "-1" and "1000000", which are outside of
        // 1 to 100.
        if (!(words >> tiles.TilesCount) || tiles.TilesCount < 1 || tiles.TilesCount > most)
            return std::nullopt;
        for (std::string word; words >> word;) {
            // A word that starts with a digit is the variation, and the others are joined to a
            // name, so names of several words work. In "1 Key 2" the count is already read, "Key"
            // is the name and 2 the variation.
            if (std::isdigit(static_cast<unsigned char>(word[0])))
                tiles.SpecialTileVariation = std::atoi(word.c_str());
            else
                name += (name.empty() ? "" : " ") + word;
        }
        // Upper and lower case don't matter. Without a name only the plain kind matches, so "3"
        // means three plain tiles. A kind that exists but doesn't fit inside is refused like an
        // unknown one.
        const auto kind = std::ranges::find_if(TileKinds(), [&name](const TileKind& one) {
            return one.FitsInside() &&
                   LowerCase(name) == (one.Type == SpecialTileType::Undefined ? "" : LowerCase(one.Name));
        });
        if (kind == TileKinds().end()) return std::nullopt;
        tiles.SpecialTileType = kind->Type;
        content.push_back(tiles);
    }
    return content;
}

/// 1 for a tile that lies alone.
void SetPile(TileData& tile, int size) {
    // A size of 1 gets past this for any kind, so that a pile can be taken apart.
    if (size > 1 && !KindOf(tile.SpecialTileType).CanBeStacked()) return;
    tile.Stacked = size > 1;
    tile.StackSize = tile.Stacked ? size : 0;
}

/// What is laid on a tile, and how strong it is.
void AddEffects(Fields<TileData>& fields, const TileData& tile, LevelDocument& document) {
    for (const TileKind& kind : TileKinds()) {
        const SpecialTileEffect effect = kind.Effect;
        // An effect that the tile has already is offered even if its kind can't carry it, so it
        // can still be switched off.
        const bool isPossible =
            KindOf(tile.SpecialTileType).CanCarry(effect) || tile.HasSpecialTileEffect(effect);
        if (effect == SpecialTileEffect::Undefined || !isPossible) continue;
        EditorField field{
            .Name = kind.Name, .Kind = FieldKind::Switch, .Value = tile.HasSpecialTileEffect(effect)};
        // Goes through the document's own method for effects, so the filter of `fields` plays no
        // part in it.
        field.Set = [&document, effect](int isOn) { document.SetEffect(effect, isOn != 0); };
        fields.list.push_back(std::move(field));
    }
    // How strong an effect is can be set just when the sample has it, so these fields appear after
    // the effect was switched on and the list was fetched again.
    if (tile.HasSpecialTileEffect(SpecialTileEffect::Chain))
        fields.Number("Bamboo sticks", 1, 2, [](TileData& t) -> int& { return t.BambooLockLevel; });
    if (tile.HasSpecialTileEffect(SpecialTileEffect::TickingBomb))
        fields.Number("Moves until it goes off", 1, 50,
                      [](TileData& t) -> int& { return t.TickingBombTaps; });
}

}  // namespace

std::vector<EditorField> GetTileFields(LevelDocument& document) {
    using enum SpecialTileType;
    // The sample decides which fields there are and which values they show. Without one the list
    // is empty.
    const TileData* sample = document.Sample();
    if (!sample) return {};
    const TileData& tile = *sample;
    const SpecialTileType kind = tile.SpecialTileType;
    const TileKind& rules = KindOf(kind);
    Fields<TileData> fields(
        tile, [&document](const std::string& what, const auto& edit) { document.EditTiles(what, edit); });

    // The same field can mean something else for other kinds of tiles, so only those of this kind are
    // changed.
    fields.IsFor = [kind](const TileData& t) { return t.SpecialTileType == kind; };
    if (kind == Reward) {
        // For a reward the filter is narrower still: the sample alone is changed, even if other
        // rewards are selected with it.
        fields.IsFor = [id = tile.Id](const TileData& t) { return t.Id == id; };
        fields.Choice("Reward", 1, {"Coin", "Flower", "Heart"},
                      [](TileData& t) -> int& { return t.IconIndex; });
    } else if (kind == Curtains) {
        fields.Number("Icons that open it", 1, 5, [](TileData& t) -> int& { return t.UniqueIcons; });
        fields.Text("Certain icons", JoinNumbers(tile.CurtainIconIndices),
                    "Numbers that tiles have as their icon, such as 3, 5. The game chooses what is missing.",
                    &TileData::CurtainIconIndices, ReadNumbers);
    } else if (rules.HasIcon) {
        // Wider than the sample's kind: an icon means the same for all kinds that have one, so
        // they can be edited together.
        fields.IsFor = [](const TileData& t) { return KindOf(t.SpecialTileType).HasIcon; };
        fields.Number("Icon (0 any)", 0, 30, [](TileData& t) -> int& { return t.IconIndex; });
    }
    const auto variation = [](TileData& t) -> int& { return t.SpecialTileVariation; };
    if (kind == Key || kind == Lock) {
        // Keys and locks share their colours, so a selection of both gets the same one.
        fields.IsFor = [](const TileData& t) {
            return t.SpecialTileType == Key || t.SpecialTileType == Lock;
        };
        fields.Choice("Colour", 0, {"Gold", "Grey", "Blue", "Green", "Purple"}, variation);
    }
    // The member that holds the colour of a key counts moves here, for kinds that have a text in
    // `Number` and hold nothing.
    if (*rules.Number && rules.Content == TileContent::None) fields.Number("Moves", 1, 99, variation);
    if (rules.Content != TileContent::None) {
        fields.Text(
            "Holds", WriteContent(tile.GoodyBagTiles),
            "How many tiles of which kind: \"3, 1 Joker, 1 Key 2\" are three plain ones, a joker and a "
            "blue key.",
            &TileData::GoodyBagTiles, ReadContent);
    }
    if (kind == Conveyor) {
        // The index of the word is cast to the enum, so the words have to stand in the order of
        // its values. The same goes for the choices of direction.
        fields.Choice("Lies", 0, {"Across", "Upright"},
                      [](TileData& t) -> ConveyorOrientation& { return t.ConveyorOrientation; });
        fields.Choice("Moves", 0, {"Right", "Left", "Up", "Down"},
                      [](TileData& t) -> ConveyorMoveDirection& { return t.ConveyorMoveDirection; });
    }

    // What follows means the same for any kind, so it goes to all edited tiles.
    fields.IsFor = fields.Everyone;
    if (rules.CanBeStacked()) {
        // Built by hand because one number sets two members, and `SetPile` passes over tiles that
        // can't be stacked.
        EditorField pile{.Name = "Pile of", .Kind = FieldKind::Number, .Min = 1, .Max = 12};
        pile.Value = tile.Stacked ? tile.StackSize : 1;
        pile.Set = [&document](int size) {
            document.EditTiles("Pile of", [size](TileData& t) { SetPile(t, size); });
        };
        fields.list.push_back(std::move(pile));
    }
    if (tile.Stacked) {
        fields.Choice("Leans", 0, {"Up", "Down", "Left", "Right"},
                      [](TileData& t) -> StackDirection& { return t.StackDirection; });
    }
    AddEffects(fields, tile, document);
    fields.Number("Width", 1, GridSize.x, [](TileData& t) -> int& { return t.TileSize.x; });
    fields.Number("Height", 1, GridSize.y, [](TileData& t) -> int& { return t.TileSize.y; });
    fields.Switch("Stays when shuffled", [](TileData& t) -> bool& { return t.IsFixed; });
    fields.Switch("Always face up", [](TileData& t) -> bool& { return t.Revealed; });
    fields.Switch("Turns when uncovered", [](TileData& t) -> bool& { return t.FlipOnExpose; });
    // A member isn't moved on return by itself, so without this the list would be copied.
    return std::move(fields.list);
}

// Board and level are different records with edit functions of their own, so two collections are
// filled and then joined, the board's fields first.
std::vector<EditorField> GetLevelFields(LevelDocument& document) {
    Fields<SingleBoard> board(document.Board(), [&document](const std::string& what, const auto& edit) {
        document.EditBoard(what, edit);
    });
    constexpr int many = 50;
    // The help is set at once on the field that was just added, while the reference to it still
    // holds.
    board.Number("Icons", 0, many, [](SingleBoard& b) -> int& { return b.UniqueTiles; }).Help =
        "How many different icons are dealt on this board.";
    board.Number("Water tiles", 0, many, [](SingleBoard& b) -> int& { return b.GoldenTilesCount; }).Help =
        "How many more tiles are dealt with water. The check calls them golden.";
    board.Number("Wandering tiles", 0, many, [](SingleBoard& b) -> int& { return b.SwitchingTilesCount; });
    const char* unused = "This stays in the file, but the game deals its tiles without it.";
    board.Number("Fewest triples", 0, many, [](SingleBoard& b) -> int& { return b.MinUniqueTriplesRange; })
        .Help = unused;
    board.Number("Most triples", 0, many, [](SingleBoard& b) -> int& { return b.MaxUniqueTriplesRange; })
        .Help = unused;
    board.Number("Kind distance", 0, many, [](SingleBoard& b) -> int& { return b.OneTileDistance; }).Help =
        unused;
    board.Number("Adds seconds", 0, 300, [](SingleBoard& b) -> int& { return b.SecondsToAdd; }).Help =
        "What three clocks of this board add to the time of a level that has one.";

    Fields<LevelData> level(document.Level(), [&document](const std::string& what, const auto& edit) {
        document.EditLevel(what, edit);
    });
    level.Switch("Hard level", [](LevelData& l) -> bool& { return l.IsHardLevel; });
    std::vector<EditorField> fields = std::move(board.list);
    std::move(level.list.begin(), level.list.end(), std::back_inserter(fields));
    // One number stands for two members: 90 makes the level a coin rush of 90 seconds, and 0
    // clears both the flag and the time. `Min` keeps its default of 0.
    fields.push_back({.Name = "Coin rush (0 none)",
                      .Kind = FieldKind::Number,
                      .Value = document.Level().IsCoinRush ? document.Level().Time : 0,
                      .Max = 900,
                      .Step = 5,
                      .Help = "How many seconds the coin rush lasts. 0 for a level that is none."});
    fields.back().Set = [&document](int seconds) {
        document.EditLevel("Coin rush", [seconds](LevelData& l) {
            l.IsCoinRush = seconds > 0;
            l.Time = seconds;
        });
    };
    return fields;
}

}  // namespace vantrel
