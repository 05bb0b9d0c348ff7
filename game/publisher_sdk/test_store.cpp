/*
 * Sells products in a test and keeps books of what was sold. Buy starts Sell, which takes a
 * prepared reply or asks the player, enters a transaction in the books, saves them and passes it
 * to the listener through Deliver. DeliverUnfinished, Restore and ApproveDeferred send kept
 * transactions the same way, and Deliver alone marks them as finished or removes them. The
 * constructor loads the books from the settings store, so open purchases carry over to the next
 * run.
 */
#include "game/publisher_sdk/test_store.h"

#include <random>

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "engine/base/settings_store.h"
#include "engine/content/content.h"
#include "engine/tasks/waits.h"
#include "game/core/localization/localization.h"
#include "game/publisher_sdk/kit_window.h"

namespace game {

REGISTER(PriceList)
REGISTER(TestStore)

void PriceList::Describe(Fields<PriceList>& fields) { FIELDS(products, isoCurrencyCode, priceFormat); }
void PriceList::Product::Describe(Fields<Product>& fields) {
    fields("price", &Product::price)("isConsumable", &Product::isConsumable);
}
void TestStore::Transaction::Describe(Fields<Transaction>& fields) {
    fields("product", &Transaction::product)("id", &Transaction::id);
    fields("isApproved", &Transaction::isApproved)("isFinished", &Transaction::isFinished);
}
void TestStore::Books::Describe(Fields<Books>& fields) { fields("transactions", &Books::transactions); }

static constexpr std::string_view BooksKey = "KelvaraTessik.TestStore";

// The game remembers transactions in its saves, which may outlive these books or come from another device. So an id
// depends neither on the books nor on the seed of the run.
static std::string NewTransactionId() {
    std::random_device device;
    // Both numbers are padded with zeros to ten digits, as many as the largest 32-bit value has:
    // 42 becomes 0000000042.
    return Format("TEST-{0:D10}-{1:D10}", device(), device());
}

TestStore::TestStore() : _priceList(&Content::Load<PriceList>("publisher_sdk/store")) {
    const std::string saved = Application::Current().settingsStore->GetText(BooksKey);
    // Without a saved text the books stay empty. A text that can't be read is logged and leaves
    // them empty too, so the store still starts.
    if (!saved.empty()) try {
            _books = FromJson<Books>(saved);
        } catch (const FormatError&) {
            Log::Exception("KelvaraTessik/IAP/ the test store begins new books");
        }
}

Task<> TestStore::Connect(std::string) { co_return; }  // there is no server to reach

void TestStore::Save() const {
    Application::Current().settingsStore->SetText(BooksKey, ToJson(_books, {TypeTags::None}));
}

LocalizedPriceInfo TestStore::GetPrice(const std::string& productId) const {
    const PriceList::Product* product = _priceList->products.Find(productId);
    // An unknown product gives a price of 0 and an empty formattedPrice.
    if (!product) return {};
    return {product->price, _priceList->isoCurrencyCode, Format(_priceList->priceFormat, product->price)};
}

// ---- buying

void TestStore::Buy(const Bundle& bundle) { Sell(bundle.productId).Forget(); }

// The id is taken by value, because the coroutine goes on after Buy has returned, when the
// caller's bundle may be gone.
Task<> TestStore::Sell(std::string productId) {
    co_await NextFrame();  // a store never answers within the call
    const auto fail = [&](PurchaseFailureReason reason) {
        Log::Info(Format("KelvaraTessik/IAP/ {0} is not bought: {1}", productId, GetName(reason)));
        const ProductReceivedInfo product{productId, {}};
        if (_listener) _listener->OnPurchaseFailure(reason, &product, "The test store sold nothing.");
    };
    // Checked before the running purchase, so an unknown product is reported as such even while
    // another one is being bought.
    if (!_priceList->products.Contains(productId)) co_return fail(PurchaseFailureReason::UnknownProduct);
    if (_isBuying) co_return fail(PurchaseFailureReason::AnotherPurchaseRuns);

    // From here until the reply is in, IsWindowOpen is true and every other known product is
    // refused.
    _isBuying = true;
    Reply reply;
    if (replies.empty()) {
        reply.answer = co_await AskPlayer(productId) ? Answer::Buy : Answer::Cancel;
    } else {
        reply = replies.front();
        replies.pop_front();
        if (reply.seconds > 0) co_await UnscaledSeconds(reply.seconds);
    }
    _isBuying = false;

    if (reply.answer == Answer::Cancel) co_return fail(PurchaseFailureReason::Cancelled);
    if (reply.answer == Answer::Decline) co_return fail(PurchaseFailureReason::Declined);
    const std::string id = NewTransactionId();
    // Only Buy enters an approved transaction. Defer and Silence enter one that waits for
    // ApproveDeferred; Cancel and Decline never get this far.
    _books.transactions.push_back({productId, id, reply.answer == Answer::Buy});
    // Saved before the listener hears of it, so that a game that ends during the delivery still
    // finds the purchase in the next run.
    Save();
    Log::Info(Format("KelvaraTessik/IAP/ {0} is bought in a test, as {1}", productId, id));
    if (reply.answer == Answer::Defer) {
        const ProductReceivedInfo product{productId, id};
        if (_listener) _listener->OnPurchaseDeferred(&product);
    }
    // Deliver passes over what isn't approved, so nothing happens here after Defer or Silence.
    // With 2 deliveries, the second reaches the listener only if it didn't confirm the first. The
    // listener is checked each time, as it may go away during a delivery.
    for (int i = 0; i < reply.deliveries && _listener; ++i) Deliver(*_listener, id);
}

Task<bool> TestStore::AskPlayer(std::string productId) {
    KitWindow& window = KitWindow::Open(
        Localization::GetTranslation("Kit.TestPurchase"),
        Format(Localization::GetTranslation("Kit.TestPurchaseText"), productId, GetPrice(productId).formattedPrice));
    window.SetAnswers(Localization::GetTranslation("Kit.Buy"), Localization::GetTranslation("Kit.Cancel"));
    const Completion<bool> answer = window.GetAnswer();
    co_return co_await answer;
}

// ---- delivering

TestStore::Transaction* TestStore::Find(const std::string& id) {
    // The pointer holds only until the books change, since adding or erasing a transaction can
    // move the others.
    for (Transaction& transaction : _books.transactions)
        if (transaction.id == id) return &transaction;
    return nullptr;
}

void TestStore::Deliver(IPurchaseListener& listener, const std::string& id) {
    const Transaction* open = Find(id);
    // These checks make it harmless to deliver an id twice: one that is erased, finished or not
    // yet approved is skipped.
    if (!open || !open->isApproved || open->isFinished) return;
    // Without a confirmation the transaction stays as it is and comes again with the next
    // delivery.
    if (!listener.OnPurchaseComplete({open->product, id})) return;
    // The first pointer must not be used after the call, because the listener may have changed the
    // books. If a delivery within that call has already erased the transaction, nothing is left to
    // do.
    Transaction* granted = Find(id);  // the game may have asked for it again meanwhile
    if (!granted) return;
    const PriceList::Product* product = _priceList->products.Find(granted->product);
    // A lasting product stays in the books as finished, so that Restore can find it. A consumable
    // is erased, and so is a product that is no longer in the price list.
    if (product && !product->isConsumable)
        granted->isFinished = true;
    else
        _books.transactions.erase(_books.transactions.begin() + (granted - _books.transactions.data()));
    Save();
}

void TestStore::DeliverUnfinished(IPurchaseListener& listener) {
    std::vector<std::string> ids;
    // The ids are copied first, because Deliver can erase from the very vector that would be
    // walked here.
    for (const Transaction& transaction : _books.transactions) ids.push_back(transaction.id);
    for (const std::string& id : ids) Deliver(listener, id);
}

void TestStore::Restore() {
    // Opens finished purchases again, so that Deliver doesn't skip them. Those that wait for
    // approval still aren't delivered. Without a listener they just stay open until the next
    // delivery.
    for (Transaction& transaction : _books.transactions) transaction.isFinished = false;
    if (_listener) DeliverUnfinished(*_listener);
}

void TestStore::ApproveDeferred() {
    // Covers deferred and silent purchases alike. Finished ones are approved already, and Deliver
    // skips them.
    for (Transaction& transaction : _books.transactions) transaction.isApproved = true;
    if (_listener) DeliverUnfinished(*_listener);
}

}  // namespace game
