// Widgets for gear: the card of a kit, a button with the card, a box with details and buttons, and counters for new
// kits and for all kits. They update when the player's gear changes.
#pragma once

#include "fishing/gear/kit.h"
#include "hud/widgets/widget_badge_news.h"
#include "hud/widgets/widget_titled_box.h"

namespace tidewake {

class GameMenuContext;

class KitWidget : public OrvelWidget {
public:
    static KitWidget& Create(GameMenuContext& context, const Kit& kit);
    void UseEquipBanner(bool use);                      // if set, shows a banner while the kit is equipped
    static std::string BuildDotsString(const Kit& kit); // one dot per attribute effect, in the colour of its rarity

private:
    void RefreshTexts();
    void RefreshEquipBanner();

    GameMenuContext* _context = nullptr;
    const Kit* _kit = nullptr;
    OrvelLabel *_rarityLabel = nullptr, *_dotsLabel = nullptr, *_attributesLabel = nullptr;
    OrvelLabel* _levelLabel = nullptr; // null for a character, a kind of gear that has no levels
    OrvelWidget* _bannerWidget = nullptr;
    bool _useEquipBanner = false;
};

class KitInventoryButton : public OrvelButton {
public:
    static KitInventoryButton& Create(GameMenuContext& context, tidewake::Kit& kit);
    void UseEquipBanner(bool use) { _kitWidget->UseEquipBanner(use); }
    void ChangeKit(tidewake::Kit& kit);
    tidewake::Kit* Kit = nullptr;

private:
    GameMenuContext* _context = nullptr;
    KitWidget* _kitWidget = nullptr;
};

class KitInventoryDetailsBoxWidget : public OrvelWidget {
public:
    static KitInventoryDetailsBoxWidget& Create(GameMenuContext& context, const Kit& kit);
    void ChangeKit(const Kit& kit);
    Vec3 GetGearWidgetPos() const { return _selectedKitParent->Object().WorldPosition(); }

    OrvelButton *SellButton = nullptr, *UpgradeButton = nullptr, *EquipButton = nullptr, *FavoriteButton = nullptr;

private:
    void RefreshContent();

    GameMenuContext* _context = nullptr;
    const Kit* _kit = nullptr;
    WidgetTitledBox* _selectedBox = nullptr;
    // For a character, a kind of gear that can't be sold or upgraded, _personLabel replaces the sell and upgrade
    // buttons.
    OrvelLabel *_descriptionLabel = nullptr, *_personLabel = nullptr;
    OrvelWidget* _selectedKitParent = nullptr;
};

struct KitInventoryBadgeWidget { // counts new kits of one type, or of all types for GoodsType::None
    static WidgetBadgeNews& Create(KitManager& kitManager, GoodsType gearTypeFilter);
};

// Shows how many kits the player owns, and the limit. Red if the inventory is full.
struct KitInventoryCounter {
    static constexpr float HEIGHT = 2.5f; // layout units
    static OrvelWidget& Create(GameMenuContext& context);
    static OrvelWidget& CreateInCorner(GameMenuContext& context); // for the bottom right corner of a popup
};

// Returns all effects of a kit, one per line. Effects that have no level yet are pale.
std::string FormatEffects(const Kit& kit, const LocalizationManager& texts);

}
