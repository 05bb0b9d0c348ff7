/*
 * Shows a screen by its type and then hands it data that a plain string names. OpenScreen reads
 * the screen's entry, lets Show bring it up through a tab or on its layer, and passes it to Fill.
 * Fill prefers a registered ScreenFiller to the general data interfaces, which get their data from
 * FindPreviewData. The fillers register themselves from static objects, this file's own among
 * them, in one map keyed by type.
 */
#include "playtest/game/screen_preview.h"

#include <map>
#include <stdexcept>

#include "engine/application.h"
#include "engine/scene/container.h"
#include "engine/tasks/waits.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/screens/shell/message_popup_screen.h"
#include "game/screens/shell/new_bot_screen.h"
#include "game/shop/offers/offers_manager.h"
#include "game/ui/framework/data_view.h"
#include "game/ui/framework/ui_manager.h"

namespace playtest {
namespace {

using namespace game;

template <class Service>
Service& Get() {
    return Application::Current().container->Get<Service>();
}

// The map is made on first use. Static objects of different files are constructed in no fixed
// order, so a plain global might not exist yet when the first filler registers.
std::map<const Type*, ScreenFiller::Fill>& GetFillers() {
    static std::map<const Type*, ScreenFiller::Fill> fillers;
    return fillers;
}

const ScreenFiller messageFiller(TypeOf<MessagePopupScreen>(), [](UiElement& screen, const std::string& what) {
    static_cast<MessagePopupScreen&>(screen).ShowMessage(what);
});

void Fill(UiElement& screen, const std::string& what) {
    // The exact class is looked up, so a filler for a base class doesn't serve the classes derived
    // from it.
    const auto filler = GetFillers().find(&screen.GetType());
    if (filler != GetFillers().end()) return filler->second(screen, what);
    // A filler is called even with an empty text, while a screen without one is then left as it
    // was shown.
    if (what.empty()) return;
    if (auto* dataScreen = Cast<IDataScreen>(&screen)) return dataScreen->Initialize(FindPreviewData(what));
    if (auto* view = Cast<IDataView>(&screen)) return view->Initialize(FindPreviewData(what));
    throw std::invalid_argument(std::string(screen.GetType().name) + " takes no data (see screen_preview.h)");
}

// Returns false when no tab shows this class.
bool TrySwitchTab(const Type& type) {
    NewBotScreen* const bar = Get<UiManager>().GetUiElement<NewBotScreen>();
    if (!bar) return false;
    for (const auto& tab : bar->Buttons()) {
        if (tab->GetScreenType() != &type) continue;
        bar->ForceOpen(*tab);
        return true;
    }
    return false;
}

// Opening a tab doesn't hand back its screen, so this looks for it once a frame and waits until
// its behaviours have run. 600 frames are ten seconds at 60 frames per second. After that it
// returns null, which OpenScreen turns into an exception.
Task<UiElement*> Show(const Type* type, UiLayers layer) {
    constexpr int PatienceInFrames = 600;
    UiManager& ui = Get<UiManager>();
    if (!TrySwitchTab(*type)) co_return co_await ui.ShowUiElement(layer, *type);
    for (int frame = 0; frame < PatienceInFrames; ++frame) {
        UiElement* const screen = ui.GetUiElement(*type);
        if (screen && !screen->IsExecutedBehaviours()) co_return screen;
        co_await NextFrame();
    }
    co_return nullptr;
}

}  // namespace

// A second filler for the same class replaces the first.
ScreenFiller::ScreenFiller(const Type& screen, Fill fill) { GetFillers()[&screen] = fill; }

DataRef FindPreviewData(const std::string& what) {
    constexpr std::string_view Owned = "owned ";
    const bool isOwned = what.starts_with(Owned);
    // "owned Kestrel" loses its first six characters, and the id is made from "Kestrel".
    const int32_t id = UID::FromName(what.substr(isOwned ? Owned.size() : 0)).Id();
    if (ItemData* item = Get<ItemsManager>().GetItemData(id)) {
        if (!isOwned) return item;
        InventoriesManager& inventories = Get<InventoriesManager>();
        // Only a player without the item is given one, so an existing stack keeps its amount.
        if (!inventories.GetItem(id)) inventories.AddItem(id, 1, "preview");
        return inventories.ShareItem(id);
    }
    // Only items can be owned. With "owned " in front, the name of an offer or a case ends in the
    // exception below.
    if (OfferData* offer = Get<OffersManager>().GetOfferData(id); offer && !isOwned) return offer;
    if (CaseData* found = Get<CasesManager>().GetCaseData(id); found && !isOwned) return found;
    throw std::invalid_argument("there is no item, offer or case \"" + what + "\"");
}

Task<UiElement*> OpenScreen(const Type* type, std::string what) {
    const UiElementParameters parameters = Get<UiManager>().GetConfig().GetUiElementParameters(*type);
    if (!parameters.Contract) throw std::invalid_argument("no template has an entry for " + std::string(type->name));
    UiElement* const screen = co_await Show(type, parameters.Layer);
    if (!screen) throw std::runtime_error(std::string(type->name) + " wasn't shown");
    // The screen is filled after it is shown. The sample of the entry may be empty too, and then
    // only a registered filler still acts.
    Fill(*screen, what.empty() ? parameters.Sample : what);
    co_return screen;
}

}  // namespace playtest
