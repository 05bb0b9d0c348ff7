#pragma once

#include <vector>

#include "engine/tasks/cancel.h"
#include "game/ui/framework/data_view.h"

namespace game {

class ArenaManager;
class CaseData;
class IndexButton;
class ItemData;
class ItemsManager;
class TokensManager;
class WeaponPreviewSpawner;

// Shows the weapons among a case's guaranteed drops, one after another in a 3D carousel, as far as the player can get
// them yet. Its template names the case, and it ignores the data that a container hands it.
class DropRareRewardPreview : public AbstractDataView {
    REFLECTED(DropRareRewardPreview, AbstractDataView)
    static void Describe(Fields<DropRareRewardPreview>& fields);

public:
    DataRef LastData() const override { return {}; }
    void Initialize(DataRef) override {}
    // Makes the list anew and begins at its first weapon. The view calls it whenever it is enabled.
    void Initialize();

private:
    void Construct(Needs needs) { needs(_itemsManager, _arenaManager, _tokensManager); }
    void OnEnable() override;
    void OnDisable() override;

    std::vector<const ItemData*> CollectWeapons() const;  // in the order in which they are shown
    bool AllowedByTutorial(const ItemData& item) const;
    void UpdateVisible(int32_t position);

    void StartCycle();
    void CancelCycle() { _cts.Cancel(); }
    Task<> CycleAsync(CancelToken token);
    void NextIndex();
    int32_t GetWeaponCount() const { return static_cast<int32_t>(_weapons.size()); }

    Ref<CaseData> _caseData;
    std::vector<Ref<IndexButton>> _indexButtons;  // One marker for each position; a tap on it does nothing.
    Ref<WeaponPreviewSpawner> _weaponPreviewSpawner;
    std::vector<Ref<AbstractDataView>> _views;  // They get the definition of the weapon on show.
    float _switchInterval = 3;                  // Seconds.

    std::vector<int32_t> _weapons;
    int32_t _currentIndex = 0;
    CancelSource _cts;
    const ItemsManager* _itemsManager = nullptr;
    const ArenaManager* _arenaManager = nullptr;
    const TokensManager* _tokensManager = nullptr;
};

}  // namespace game
