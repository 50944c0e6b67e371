#include "fishing/gear/kit.h"

#include "app/session/inline_sprites.h"
#include "common/enum_util.h"
#include "common/localization.h"
#include "fishing/gear/kit_manager.h"
#include "gamedata/kit_prices.h"

namespace tidewake {

Kit::Kit(KitManager& kitManager, const NetworkKitData& kitData, const struct GearConfig& gearConfig,
         const EffectDatabase& effectDB, const KeyValueDatabase& keyValueDB)
    : _kitManager(kitManager)
    , _effectDB(effectDB)
    , _keyValueDB(keyValueDB)
    , _id(kitData.ID)
    , _gearConfig(gearConfig)
    , _effects(Known(kitData.Effects))
    , _attributes(kitData.Attributes) {}

std::vector<Effect> Kit::Known(const std::vector<NetworkEffectData>& data) const {
    std::vector<Effect> effects;
    for (const NetworkEffectData& effect : data)
        if (const EffectConfig* config = _effectDB.GetConfigByHashedID(effect.HashedID))
            effects.push_back({config, effect.Level});
    return effects;
}

bool Kit::Update(const NetworkKitData& kitData) {
    if (kitData.ID != _id || kitData.GearHashedID != _gearConfig.HashedId()) {
        LogError("Invalid attempt to update a kit with the wrong ID or gear hashed ID");
        return false;
    }
    bool changed = kitData.Attributes != _attributes;
    _attributes = kitData.Attributes;
    // A character has the effects of the best costume that the player owns, so a new costume can change the list of
    // effects.
    if (_gearConfig.IsCharacter()) {
        std::vector<Effect> before = std::exchange(_effects, Known(kitData.Effects));
        return changed || before != _effects;
    }
    for (const NetworkEffectData& update : kitData.Effects) // match effects by id, not by position
        for (Effect& effect : _effects)
            if (effect.Config->HashedID() == update.HashedID) {
                changed |= effect.Level != update.Level;
                effect.Level = update.Level;
            }
    return changed;
}

void Kit::Acknowledge() {
    if (!IsNew()) return;
    Toggle(KitAttributeFlag::New);
    _kitManager.Process(KitAction::Acknowledge, *this);
}

void Kit::ToggleFavorite() {
    Toggle(KitAttributeFlag::Favorite);
    _kitManager.Process(KitAction::ToggleFavorite, *this);
}

bool Kit::Sell() { return _kitManager.ProcessSell(*this); }

void Kit::Upgrade() {
    auto effect = std::find_if(_effects.begin(), _effects.end(), [](const Effect& e) { return !e.IsMaxed(); });
    if (effect == _effects.end()) return;
    ++effect->Level;
    _kitManager.Process(KitAction::Upgrade, *this);
}

int Kit::GetLevel() const {
    int level = 0;
    for (const Effect& effect : _effects) level += effect.Level;
    return level;
}

int Kit::GetMaxLevel() const {
    int level = 0;
    for (const Effect& effect : _effects) level += effect.Config->MaxLevel;
    return level;
}

bool Kit::IsMaxed() const {
    return std::all_of(_effects.begin(), _effects.end(), [](const Effect& effect) { return effect.IsMaxed(); });
}

int Kit::GetUpgradeCostAtLevel(int level) const {
    return KitPrices::GetUpgradeCostAtLevel(_keyValueDB, _gearConfig.Rarity, level);
}
int Kit::GetSellRewardAtLevel(int level) const {
    return KitPrices::GetSellRewardAtLevel(_keyValueDB, _gearConfig.Rarity, level);
}

const Effect* Kit::GetCosmeticEffect() const {
    for (const Effect& effect : _effects)
        if (effect.Config->Kind == EffectKind::Cosmetic) return &effect;
    return nullptr;
}

std::vector<const Effect*> Kit::GetAttributesEffects() const {
    std::vector<const Effect*> found;
    for (const Effect& effect : _effects)
        if (effect.Config->Attribute != FishingAttribute::None) found.push_back(&effect);
    return found;
}

std::vector<std::string> Kit::GetEffectsDescriptions(const LocalizationManager& localization) const {
    std::vector<std::string> texts;
    for (const Effect& effect : _effects) texts.push_back(effect.ToString(localization));
    return texts;
}

std::string Kit::GetPrimaryAttributeCompactDescription(const LocalizationManager& localization) const {
    for (const Effect* effect : GetAttributesEffects())
        if (effect->Config->Rank == 1)
            return FishingAttributesHelper::ToStringCompact(effect->Config->Attribute, localization,
                                                            effect->ComputeValue(), true);
    return "";
}

std::string Effect::ToStringNoValue(const LocalizationManager& localization) const {
    std::string label;
    if (Config->Kind == EffectKind::Attribute && Config->Attribute != FishingAttribute::None)
        label = FishingAttributesHelper::ToStringNoValue(Config->Attribute, localization);
    else if (Config->Kind == EffectKind::Cosmetic)
        label = localization.GetString(Config->LabelID());
    return Level == 0 ? InlineSprites::Lock + label : label;
}

std::string Effect::ToStringValue(const LocalizationManager& localization) const {
    if (Config->Kind != EffectKind::Attribute) return "";
    std::string level;
    if (Config->MaxLevel > 0)
        level = Level == Config->MaxLevel
                    ? FormatText(" <size=-4>[MAX<alpha=#dd><size=-6>/{0}</size></color>]</size>", {Config->MaxLevel})
                    : FormatText(" <size=-4>[{0}/{1}]</size>", {Level, Config->MaxLevel});
    if (Config->Attribute == FishingAttribute::None) return FormatText("+{0}", {ComputeValue()}) + level;
    return FishingAttributesHelper::ToStringValue(Config->Attribute, localization, ComputeValue()) + level;
}

static std::string Key(FishingAttribute attribute, const char* end) {
    return "txt_fishingAttribute" + std::string(EnumUtil::Name(attribute)) + end;
}

std::string FishingAttributesHelper::ToStringCompact(FishingAttribute attribute,
                                                     const LocalizationManager& localization, float value,
                                                     bool includeUnits) {
    std::string format = includeUnits ? localization.GetString(Key(attribute, "AttributeCompact")) : "{0}{1}";
    return FormatText(format, {InlineSprites::FromFishingAttribute(attribute), value});
}

std::string FishingAttributesHelper::ToStringNoValue(FishingAttribute attribute,
                                                     const LocalizationManager& localization) {
    return "<size=-2>" + localization.GetString(Key(attribute, "Title")) + ":</size>";
}

std::string FishingAttributesHelper::ToStringValue(FishingAttribute attribute, const LocalizationManager& localization,
                                                   float value) {
    return "<size=-2>+</size><b>" + ToStringCompact(attribute, localization, value, true) + "</b>";
}

}
