#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/names.h"

namespace game {

class CasesManager;
class DataManager;
class ItemsManager;
class ProgressManager;

// This tile shows one part of a level's reward, and hides when that part is empty at its level. An item flies from the
// tile to its counter when the level is paid.
class LevelRewardView : public Component {
    REFLECTED(LevelRewardView, Component)
    static void Describe(Fields<LevelRewardView>& fields);

public:
    // The level counts from 1. The first one has no reward.
    void SetLevel(int level);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_progressManager, _itemsManager, _casesManager, _dataManager); }
    void FlyWhenPaid();

    int _part = 0;  // An index into the ComplexReward of the progress config.
    Ref<Image> _icon;
    Ref<Label> _amountText;

    int _level = 0;
    int32_t _itemId = 0;  // It is 0 for a case.
    int _amount = 0;
    bool _isPaid = false;

    ProgressManager* _progressManager = nullptr;
    ItemsManager* _itemsManager = nullptr;
    CasesManager* _casesManager = nullptr;
    DataManager* _dataManager = nullptr;
};

}  // namespace game
