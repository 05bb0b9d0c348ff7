#pragma once
// A store where no money moves and that says so. Like a real one, it keeps a purchase until the game has confirmed it, over
// any end of the game, and delivers it again when asked.
#include <deque>
#include <vector>

#include "engine/base/map.h"
#include "engine/content/asset.h"
#include "engine/tasks/task.h"
#include "game/publisher_sdk/store.h"

namespace game {

// What is sold: content/publisher_sdk/store.json.
class PriceList : public Asset {
    REFLECTED(PriceList, Asset)
    static void Describe(Fields<PriceList>& fields);

public:
    struct Product {
        double price = 0;
        bool isConsumable = true;  // can be bought again; the others can be restored
        static void Describe(Fields<Product>& fields);
    };
    Map<std::string, Product> products;
    std::string isoCurrencyCode;
    std::string priceFormat;  // "${0:0.00}"
};

class TestStore : public Object, public IStore {
    REFLECTED(TestStore, Object, IStore)
public:
    TestStore();

    Task<> Connect(std::string environment) override;
    void SetListener(IPurchaseListener& listener) override { _listener = &listener; }
    void Buy(const Bundle& bundle) override;
    bool IsWindowOpen() const override { return _isBuying; }
    void DeliverUnfinished(IPurchaseListener& listener) override;
    void Restore() override;
    LocalizedPriceInfo GetPrice(const std::string& productId) const override;

    // ---- for tests, in place of the player

    enum class Answer : uint8_t {
        Buy,
        Cancel,
        Decline,
        Defer,
        Silence,  // The window closes without a word, and the purchase waits for its approval like a deferred one.
    };
    struct Reply {
        Answer answer = Answer::Buy;
        float seconds = 0;   // how late it comes
        int deliveries = 1;  // how often the store tells of the purchase; 0: the game hears nothing
    };
    std::deque<Reply> replies;  // to the next purchases; when there is none, a window asks
    void ApproveDeferred();

private:
    struct Transaction {
        std::string product, id;
        bool isApproved = true;
        bool isFinished = false;  // kept for Restore
        static void Describe(Fields<Transaction>& fields);
    };
    struct Books {
        std::vector<Transaction> transactions;
        static void Describe(Fields<Books>& fields);
    };

    Task<> Sell(std::string productId);
    Task<bool> AskPlayer(std::string productId);
    Transaction* Find(const std::string& id);
    void Deliver(IPurchaseListener& listener, const std::string& id);
    void Save() const;

    const PriceList* _priceList;
    Books _books;
    Ref<IPurchaseListener> _listener;
    bool _isBuying = false;
};

}  // namespace game
