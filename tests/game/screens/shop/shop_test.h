#pragma once
// The real menu of a player whose shop is open, with the test store and the test adverts at hand.
#include "game/core/ids/constants.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/publisher_sdk/publisher_kit.h"
#include "game/publisher_sdk/test_adverts.h"
#include "game/publisher_sdk/test_store.h"
#include "game/shop/offers/offers_manager.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/screens/menu_test.h"

namespace game {

struct ShopTest : MenuTest {
    ShopTest() {
        Give(Constants::HardCurrencyId, 100);
        Give(Constants::SoftCurrencyId, 1000);
    }

    static TestStore& store() { return static_cast<TestStore&>(PublisherKit::GetStore()); }
    static TestAdverts& adverts() { return static_cast<TestAdverts&>(PublisherKit::GetAdverts()); }
    OfferData* GetOffer(std::string_view name) { return Get<OffersManager>().GetOfferData(UID::FromName(name).Id()); }

    void Give(int32_t itemId, int amount) { Get<InventoriesManager>().SetItemAmount(itemId, amount, "test"); }
    int Count(int32_t itemId) { return Get<InventoriesManager>().GetItemAmount(itemId); }
    int gems() { return Count(Constants::HardCurrencyId); }
    int coins() { return Count(Constants::SoftCurrencyId); }

    // Enters the shop from the home screen and brings this element into view.
    void OpenShopAt(const std::string& name) { Play("tap ButtonsPanel/Shop\n wait 0.2\n scroll-to " + name); }
    void KillAndReturn() {
        KillAndRestart();
        WaitForMenu();
    }
};

}  // namespace game
