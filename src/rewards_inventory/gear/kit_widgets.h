// One piece of gear on a screen: its card, a button with the card, all about it with what can be done, and how many the
// player has. Each keeps itself up to date.
#pragma once

#include "fishing/gear/kit.h"
#include "hud/widgets/widget_badge_news.h"
#include "hud/widgets/widget_titled_box.h"

namespace tidewake {

class GameMenuContext;

class KitWidget : public OrvelWidget {
public:
    static KitWidget& Create(GameMenuContext& context, const Kit& kit);
    void UseEquipBanner(bool use);                      // a ribbon while the player wears it
    static std::string BuildDotsString(const Kit& kit); // one in its rarity's colour for each effect on fishing

private:
    void RefreshTexts();
    void RefreshEquipBanner();

    GameMenuContext* _context = nullptr;
    const Kit* _kit = nullptr;
    OrvelLabel *_rarityLabel = nullptr, *_dotsLabel = nullptr, *_attributesLabel = nullptr;
    OrvelLabel* _levelLabel = nullptr; // people have none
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
    OrvelLabel *_descriptionLabel = nullptr, *_personLabel = nullptr; // the latter where others have prices
    OrvelWidget* _selectedKitParent = nullptr;
};

struct KitInventoryBadgeWidget { // how many new ones there are, of one type or with None of all
    static WidgetBadgeNews& Create(KitManager& kitManager, GoodsType gearTypeFilter);
};

// Owned and most, red when there is no room for more
struct KitInventoryCounter {
    static constexpr float HEIGHT = 2.5f; // layout units
    static OrvelWidget& Create(GameMenuContext& context);
    static OrvelWidget& CreateInCorner(GameMenuContext& context); // of a popup's content
};

// All effects of a kit, each on a line. Those that have no level yet are pale.
std::string FormatEffects(const Kit& kit, const LocalizationManager& texts);

}
