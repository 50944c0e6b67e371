// The fish book of a stage: which species the player has caught, how large they were, and the rewards for complete
// collections.
#pragma once

#include "fishing/fish_book/player_micro_collection.h"
#include "model/goods_item.h"
#include "rewards_inventory/fish_book/widget_fish_book_entry.h"
#include "ui/orvel_button.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;

class FishBookMenuView : public OrvelView {
public:
    static FishBookMenuView& Create(GameMenuContext& context, FishBookKind kind);

    Event<const FishConfig&> FishClickedEvent;
    Event<Element, Rarity> CollectionRedeemClickedEvent;
    OrvelButton* FishScoreHelpButton = nullptr;
    OrvelWidget* GetUpgradableFishWidget() const; // the fish that is cheapest to upgrade; null if none is affordable

    void OnFocus() override; // scrolls to a reward or an upgrade that is available

private:
    using Configs = PlayerFishBook::Configs;
    OrvelWidget& CreateSection(const std::string& title, OrvelWidget* headerMark, const Configs& fish,
                               const MicroCollection* rewarded);
    // Creates the background of a section's grid.
    OrvelWidget& CreateScenery(const Configs& fish, int columns, int rows);
    OrvelWidget& CreateRewardLayout(const MicroCollection& collection);
    OrvelButton& CreateHelpButton();
    OrvelWidget& CreateScore(); // shown above the list, in books with neither upgrades nor photos
    OrvelWidget& CreateStatPanel();
    void UpdateScoreLabels();
    void UpdateEntry(uint16_t fish, bool isNew);
    bool CanAffordUpgradeCost(const FishConfig& fish) const;
    void RefreshCollectionRewards();
    void OnGoodsInventoryChanged(const GoodsItem& goods, int delta);

    GameMenuContext* _context = nullptr;
    FishBookKind _kind;
    PlayerFishBook* _fishBook = nullptr;
    PlayerMicroCollection* _microCollection = nullptr;
    std::vector<std::string> _fishIDs;
    OrvelScroller* _scroller = nullptr;
    OrvelLabel *_fishScoreLabel = nullptr, *_upgradeCountLabel = nullptr;
    std::map<uint16_t, WidgetFishBookEntry*> _fishEntries;
    std::map<std::string, OrvelWidget*> _collectionRewards;       // by collection id
    std::map<std::string, OrvelButton*> _collectionRedeemButtons; // by collection id; only if there is a reward left
};

}
