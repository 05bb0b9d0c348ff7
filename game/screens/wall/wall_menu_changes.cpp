/*
 * Keeps a record of each change to the menu, so that Restore can undo it. Recording the sorting
 * and setting the menu aside are separate steps that fill separate lists. Restore goes through all
 * three lists and skips objects that have gone in the meantime.
 */
#include "game/screens/wall/wall_menu_changes.h"

#include "engine/scene/scenes.h"
#include "game/screens/cards/previews/interactable_rotator.h"
#include "game/ui/buttons/button_handlers.h"

namespace game {

void WallMenuChanges::RecordHostSorting(const Canvas& root) {
    for (const auto& child : root.GetObject().GetChildren())
        if (auto* canvas = child->GetComponent<Canvas>())
            _hostSorting.push_back(
                {canvas, canvas->GetSortingOrder(), canvas->GetSortingLayer(), canvas->OverridesSorting()});
}

// The rotators of the menu's previews would take the fingers that are meant for the wall.
void WallMenuChanges::SetMenuAside() {
    const Scenes& scenes = Scenes::Current();
    for (const InteractableRotator* rotator : scenes.FindComponents<InteractableRotator>())
        for (Graphic* graphic : rotator->GetObject().GetComponentsInChildren<Graphic>(Inactive::Include)) {
            // Graphics that were already off are not recorded, so Restore does not switch them on.
            if (!graphic->CatchesPointers()) continue;
            graphic->SetCatchesPointers(false);
            _menuBlocked.emplace_back(graphic);
        }
    for (const Version* label : scenes.FindComponents<Version>()) {
        label->GetObject().SetActive(false);
        _hiddenLabels.emplace_back(&label->GetObject());
    }
}

void WallMenuChanges::Restore() {
    // Each list is emptied as it is taken, so a second Restore changes nothing.
    for (const auto& label : std::exchange(_hiddenLabels, {}))
        if (label) label->SetActive(true);
    for (const auto& graphic : std::exchange(_menuBlocked, {}))
        if (graphic) graphic->SetCatchesPointers(true);
    for (const HostSorting& sorting : std::exchange(_hostSorting, {})) {
        if (!sorting.Canvas) continue;
        // A canvas that did not override its sorting goes back to inheriting it, and its recorded
        // numbers are not used.
        if (sorting.Override)
            sorting.Canvas->SetSorting(sorting.Layer, sorting.Order);
        else
            sorting.Canvas->InheritSorting();
    }
}

}  // namespace game
