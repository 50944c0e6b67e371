#include "server/game/profile.h"

#include "gamedata/fish_util.h"

namespace tidewake::server {

namespace {

// The format of effects in the database: "4711:2 815:1" means effect 4711 at level 2 and effect 815 at level 1.
std::string ToText(const std::vector<NetworkEffectData>& effects) {
    std::string text;
    for (auto& effect : effects) text += std::to_string(effect.HashedID) + ":" + std::to_string(effect.Level) + " ";
    return text;
}

std::vector<NetworkEffectData> FromText(const std::string& text) {
    std::vector<NetworkEffectData> effects;
    for (const char* at = text.c_str(); *at;) {
        char* end;
        auto id = uint16_t(std::strtoul(at, &end, 10));
        if (end == at || *end != ':') break;
        effects.push_back({id, uint8_t(std::strtoul(end + 1, &end, 10))});
        at = end + (*end == ' ');
    }
    return effects;
}

}

Profile::Profile(const ServerData& data, std::string uid) : _data(data), _uid(std::move(uid)) {
    Store& store = data.Store;
    for (auto& row : store.Select("SELECT xp FROM users WHERE uid = ?", {_uid})) _xp = int(row.Number(0));
    for (auto& row : store.Select("SELECT xp FROM owed_xp WHERE uid = ?", {_uid})) _owedXp = int(row.Number(0));

    for (auto& row : store.Select("SELECT type, id, amount FROM goods WHERE uid = ? ORDER BY rowid", {_uid}))
        _goods.Set({GoodsType(row.Number(0)), uint16_t(row.Number(1)), int(row.Number(2))});

    auto players = store.Select("SELECT bait, multiplier FROM players WHERE uid = ?", {_uid});
    if (players.empty()) {
        Begin();
        return;
    }
    _bait = uint16_t(players[0].Number(0));
    _baitMultiplier = uint16_t(players[0].Number(1));
    for (auto& row : store.Select("SELECT id, gear, effects, attributes FROM kits WHERE uid = ?", {_uid})) {
        NetworkKitData kit = ReadKit(row, 0);
        if (GearOf(kit)) _kits[kit.ID] = std::move(kit); // else this gear is no longer in the game
    }
    for (auto& row : store.Select("SELECT slot, kit FROM worn WHERE uid = ?", {_uid}))
        if (auto slot = GoodsType(row.Number(0)); IsGear(slot)) _loadout[slot] = uint64_t(row.Number(1));
    FillSlots();
    for (auto& row : store.Select("SELECT species, scale, count, level FROM fish_book WHERE uid = ?", {_uid})) {
        auto species = uint16_t(row.Number(0));
        _fishes[species] = {species, FishUtil::FishScaleIntToFloat(int(row.Number(1))), int(row.Number(2)),
                            int(row.Number(3))};
    }
    for (auto& row : store.Select("SELECT stage, collection, rating FROM collections WHERE uid = ?", {_uid}))
        _nextRatings[{row.Text(0), int(row.Number(1))}] = int(row.Number(2));
}

// A new player gets default gear, the endless bait, and the gifts for a first visit.
void Profile::Begin() {
    InTransaction([&] {
        FillSlots();
        SetBait(CRC::CRC16(BaitDatabase::DefaultBaitID));
        Exchange({}, _data.Rules.GiftsFor(Occasion::FirstVisit));
    });
}

// Puts default gear into empty slots, such as all those of a new player, or one that an update has added. Also adds the
// characters that the player lacks, because every player has all of them.
void Profile::FillSlots() {
    InTransaction([&] {
        for (GoodsType slot : GEAR_SLOTS)
            if (!Kit(_loadout[slot]))
                PutOn(slot, AddKit({.GearHashedID = CRC::CRC16(GearDatabase::GetDefaultGearID(slot)),
                                    .Effects = MainEffects(slot)}));
        for (const GearConfig& gear : _data.Tables.GearDB().GetConfigs())
            if (gear.IsCharacter() && !Owns(gear)) AddKit({.GearHashedID = gear.HashedId()});
        StrengthenCharacters();
    });
    TakeNewStrength();
}

// Removes effects that are no longer in the game. A kit without a main effect would be useless. So a kit that loses its
// main effect gets the one that new kits of its type and rarity have, in first place and, if possible, at the same
// level.
void Profile::ReplaceLostEffects(NetworkKitData& kit, const GearConfig& gear) const {
    auto find = [this](auto& effect) { return _data.Tables.EffectDB().GetConfigByHashedID(effect.HashedID); };
    uint8_t level = kit.Effects.empty() ? 1 : kit.Effects.front().Level;
    std::erase_if(kit.Effects, [&](auto& effect) { return !find(effect); });
    if (std::ranges::any_of(kit.Effects, [&](auto& effect) { return find(effect)->Rank == 1; })) return;
    for (NetworkEffectData effect : MainEffects(gear.Type, gear.Rarity)) {
        effect.Level = uint8_t(std::min<int>(level, find(effect)->MaxLevel));
        kit.Effects.insert(kit.Effects.begin(), effect);
    }
}

std::vector<NetworkEffectData> Profile::MainEffects(GoodsType type, Rarity rarity) const {
    std::vector<NetworkEffectData> effects;
    for (const EffectConfig& effect : _data.Tables.EffectDB().GetConfigs())
        if (effect.Rank == 1 && effect.Rarity == rarity &&
            std::ranges::find(effect.GearTypes, type) != effect.GearTypes.end())
            effects.push_back({effect.HashedID(), 1});
    return effects;
}

void Profile::OweXp(int xp) {
    _owedXp += xp;
    _data.Store.Change("INSERT INTO owed_xp (uid, xp) VALUES (?, ?) ON CONFLICT DO UPDATE SET xp = excluded.xp",
                       {_uid, _owedXp});
}

int Profile::AddXp(int xp, const std::string& gameMode) {
    constexpr int MOST_TOLD = 255; // the client gets the total as one byte
    const PlayerLevelDatabase& levels = _data.Tables.PlayerLevelDB();
    int level = levels.GetLevel(gameMode, _xp), added = std::min(xp + _owedXp, MOST_TOLD);
    // A catch adds at most one level, because clients show only one new level and its rewards. Outside the adventure,
    // as in the tutorial, a catch cannot lead to PassLevel or a level above it, because only the adventure pays the
    // pass's extra rewards for new levels.
    bool isLast = gameMode != GameModeDatabase::AdventureGameModeID && level + 1 >= _data.Rules.PassLevel;
    if (int tooMuch = levels.GetLevelXPNeeded(gameMode, level + (isLast ? 1 : 2)))
        added = std::min(added, tooMuch - 1 - _xp);
    added = std::clamp(added, 0, 65535 - _xp);
    _xp += added;
    _data.Store.Change("UPDATE users SET xp = ? WHERE uid = ?", {_xp, _uid});
    if (added != xp) OweXp(xp - added);
    return added;
}

bool Profile::Exchange(const GoodsInventory& cost, const GoodsInventory& reward) {
    Correct(cost);
    Correct(reward);
    if (!_goods.HasInventory(cost)) return false;
    _goods.RemoveInventory(cost);
    _goods.AddInventory(reward);
    for (auto* changed : {&cost, &reward})
        for (const GoodsItem& item : *changed)
            _data.Store.Change("INSERT INTO goods (uid, type, id, amount) VALUES (?, ?, ?, ?) "
                               "ON CONFLICT DO UPDATE SET amount = excluded.amount",
                               {_uid, uint8_t(item.GoodsType), item.ID, Amount(item.GoodsType, item.ID)});
    return true;
}

void Profile::Correct(const GoodsInventory& goods) { _news.AddInventory(goods); }

GoodsInventory Profile::TakeNews() {
    GoodsInventory news = std::exchange(_news, {});
    for (const GoodsItem& item : news.AsList()) news.Set(_goods.Get(item.GoodsType, item.ID));
    return news;
}

void Profile::SetBait(uint16_t hashedId) {
    _bait = hashedId;
    SaveBait();
}

void Profile::SetBaitMultiplier(uint16_t multiplier) {
    _baitMultiplier = multiplier;
    SaveBait();
}

void Profile::SaveBait() {
    _data.Store.Change("INSERT INTO players (uid, bait, multiplier) VALUES (?, ?, ?) "
                       "ON CONFLICT DO UPDATE SET bait = excluded.bait, multiplier = excluded.multiplier",
                       {_uid, _bait, _baitMultiplier});
}

// ---- Gear

const NetworkKitData* Profile::Kit(uint64_t id) const {
    auto found = _kits.find(id);
    return found == _kits.end() ? nullptr : &found->second;
}

const GearConfig* Profile::GearOf(const NetworkKitData& kit) const {
    return _data.Tables.GearDB().GetConfigByHashedId(kit.GearHashedID);
}

std::vector<const NetworkKitData*> Profile::Characters() const {
    std::vector<const NetworkKitData*> characters;
    for (auto& [id, kit] : _kits)
        if (const GearConfig* gear = GearOf(kit); gear && gear->IsCharacter()) characters.push_back(&kit);
    return characters;
}

bool Profile::Owns(const GearConfig& gear) const {
    return std::ranges::any_of(_kits, [&](auto& kit) { return kit.second.GearHashedID == gear.HashedId(); });
}

bool Profile::Wears(uint64_t kit) const { return std::ranges::find(_loadout, kit) != _loadout.end(); }

bool Profile::Wear(const NetworkKitLoadoutData& loadout) {
    for (GoodsType slot : GEAR_SLOTS) {
        const NetworkKitData* kit = Kit(loadout[slot]);
        const GearConfig* gear = kit ? GearOf(*kit) : nullptr;
        if (!gear || gear->Type != slot) return false;
    }
    InTransaction([&] {
        for (GoodsType slot : GEAR_SLOTS) PutOn(slot, loadout[slot]);
    });
    return true;
}

void Profile::PutOn(GoodsType slot, uint64_t kit) {
    _loadout[slot] = kit;
    _data.Store.Change("INSERT INTO worn (uid, slot, kit) VALUES (?, ?, ?) "
                       "ON CONFLICT DO UPDATE SET kit = excluded.kit",
                       {_uid, uint8_t(slot), kit});
}

uint64_t Profile::StoreKit(Store& store, const std::string& uid, const NetworkKitData& kit) {
    store.Change("INSERT INTO kits (uid, gear, effects, attributes) VALUES (?, ?, ?, ?)",
                 {uid, kit.GearHashedID, ToText(kit.Effects), uint8_t(kit.Attributes)});
    return uint64_t(store.Select("SELECT last_insert_rowid()")[0].Number(0));
}

NetworkKitData Profile::ReadKit(const Row& row, size_t column) const {
    NetworkKitData kit{uint64_t(row.Number(column)), uint16_t(row.Number(column + 1)), FromText(row.Text(column + 2)),
                       KitAttributeFlag(row.Number(column + 3))};
    if (const GearConfig* gear = GearOf(kit); gear && !gear->IsCharacter()) ReplaceLostEffects(kit, *gear);
    return kit;
}

uint64_t Profile::AddKit(NetworkKitData kit) {
    kit.ID = StoreKit(_data.Store, _uid, kit);
    _kits[kit.ID] = kit;
    StrengthenCharacters();
    return kit.ID;
}

bool Profile::TakeKit(uint64_t id) {
    if (!_data.Store.Change("UPDATE kits SET uid = ? WHERE id = ? AND uid = ''", {_uid, id})) return false;
    _kits[id] = ReadKit(_data.Store.Select("SELECT id, gear, effects, attributes FROM kits WHERE id = ?", {id})[0], 0);
    StrengthenCharacters();
    return true;
}

void Profile::ChangeKit(const NetworkKitData& kit) {
    SaveKit(kit);
    StrengthenCharacters();
}

void Profile::SaveKit(const NetworkKitData& kit) {
    _kits[kit.ID] = kit;
    _data.Store.Change("UPDATE kits SET effects = ?, attributes = ? WHERE id = ? AND uid = ?",
                       {ToText(kit.Effects), uint8_t(kit.Attributes), kit.ID, _uid});
}

void Profile::RemoveKit(uint64_t id) {
    _kits.erase(id);
    _data.Store.Change("DELETE FROM kits WHERE id = ? AND uid = ?", {id, _uid});
    StrengthenCharacters();
}

static float ValueOf(const NetworkKitData& kit, FishingAttribute attribute, const EffectDatabase& effects) {
    float sum = 0;
    for (auto& data : kit.Effects) {
        const EffectConfig* effect = effects.GetConfigByHashedID(data.HashedID);
        if (effect && effect->Kind == EffectKind::Attribute && effect->Attribute == attribute)
            sum += effect->ComputeValue(data.Level);
    }
    return sum;
}

float Profile::Attribute(FishingAttribute attribute) const {
    float sum = 0;
    for (uint64_t id : _loadout)
        if (const NetworkKitData* kit = Kit(id)) sum += ValueOf(*kit, attribute, _data.Tables.EffectDB());
    return sum;
}

bool Profile::OwnsGearWith(FishingAttribute attribute) const {
    return std::ranges::any_of(_kits,
                               [&](auto& kit) { return ValueOf(kit.second, attribute, _data.Tables.EffectDB()) > 0; });
}

// Returns the kit's upgrade step, see GearStep, and the total level of its other effects. Both are 0 if the kit is of
// another type, or a character.
std::pair<int, int> Profile::StrengthOf(const NetworkKitData& kit, GoodsType type) const {
    const GearConfig* gear = GearOf(kit);
    if (!gear || gear->Type != type || gear->IsCharacter() || kit.Effects.empty()) return {};
    int more = 0;
    for (auto& effect : std::span(kit.Effects).subspan(1)) more += effect.Level;
    return {FirstStep(gear->Rarity) + kit.Effects.front().Level - 1, more};
}

int Profile::GearStep(GoodsType type) const {
    int step = FirstStep(Rarity::Common);
    for (auto& [id, kit] : _kits) step = std::max(step, StrengthOf(kit, type).first);
    return step;
}

// Gives all characters the effects of the player's best costume, so that nobody has to wear one.
void Profile::StrengthenCharacters() {
    std::vector<NetworkEffectData> effects = MainEffects(GoodsType::Fisher);
    std::pair<int, int> most;
    for (auto& [id, kit] : _kits)
        if (auto strength = StrengthOf(kit, GoodsType::Fisher); strength > most) {
            most = strength;
            effects = kit.Effects;
        }
    for (const NetworkKitData* known : Characters()) {
        NetworkKitData character = *known;
        if (std::exchange(character.Effects, effects) == effects) continue;
        SaveKit(character);
        _hasNewStrength = true;
    }
}

// ---- The fish book

FishBookEntryProfile Profile::Fish(uint16_t species) const {
    auto found = _fishes.find(species);
    return found == _fishes.end() ? FishBookEntryProfile{.HashedId = species} : found->second;
}

int Profile::FisherScore() const {
    int score = 0;
    for (auto& [id, entry] : _fishes) score += FishUtil::GetFisherScore(entry.Scale);
    return score;
}

void Profile::ChangeFish(const FishBookEntryProfile& entry) {
    _fishes[entry.HashedId] = entry;
    _data.Store.Change("INSERT INTO fish_book (uid, species, scale, count, level) VALUES (?, ?, ?, ?, ?) ON CONFLICT "
                       "DO UPDATE SET scale = excluded.scale, count = excluded.count, level = excluded.level",
                       {_uid, entry.HashedId, FishUtil::FishScaleFloatToInt(entry.Scale), entry.Count, entry.Level});
}

void Profile::SetScore(const std::string& board, int score) {
    _data.Store.Change("INSERT INTO scores (board, uid, score) VALUES (?, ?, ?) "
                       "ON CONFLICT DO UPDATE SET score = excluded.score WHERE score != excluded.score",
                       {board, _uid, score});
}

int Profile::NextRating(const std::string& stage, int collection) const {
    auto found = _nextRatings.find({stage, collection});
    return found == _nextRatings.end() ? int(Rating::D) : found->second;
}

void Profile::SetNextRating(const std::string& stage, int collection, int rating) {
    _nextRatings[{stage, collection}] = rating;
    _data.Store.Change("INSERT INTO collections (uid, stage, collection, rating) VALUES (?, ?, ?, ?) "
                       "ON CONFLICT DO UPDATE SET rating = excluded.rating",
                       {_uid, stage, collection, rating});
}

}
