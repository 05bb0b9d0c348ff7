#pragma once
// These components keep a tutorial from asking for something that is no longer possible or needed.
#include "game/tutorial/tutorial_step_anchor.h"

namespace game {

class EquipmentsManager;
class EquipmentTypeAttribute;
class InventoriesManager;
class ItemsManager;
class UiManager;

namespace Legacy {
class GuideBotHiding;
}

// The tutorial that equips a kind of weapon is passed when the player carries one already.
class WeaponEquipTutorialController : public Component, public IExtraCondition {
    REFLECTED(WeaponEquipTutorialController, Component, IExtraCondition)
    static void Describe(Fields<WeaponEquipTutorialController>& fields);

public:
    bool Check() override;

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_tutorialManager, _equipmentsManager, _itemManager, _uiManager); }
    bool TryCompleteSequence(int32_t weaponId);
    Task<> OnSequenceStarted(std::string sequenceId);

    std::string _tutorialsSequenceId;
    std::string _firstTutorialStep;  // It ends after a second when the sequence starts in the inventory.
    std::shared_ptr<EquipmentTypeAttribute> _itemType;
    TutorialManager* _tutorialManager = nullptr;
    const EquipmentsManager* _equipmentsManager = nullptr;
    const ItemsManager* _itemManager = nullptr;
    const UiManager* _uiManager = nullptr;
};

// The tutorials about garments are passed when the player wears any.
class GlobalUpgradeEquipTutorialController : public Component {
    REFLECTED(GlobalUpgradeEquipTutorialController, Component)
    static void Describe(Fields<GlobalUpgradeEquipTutorialController>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_tutorialManager, _equipmentsManager); }

    std::vector<std::string> _tutorialsSequenceIds;
    TutorialManager* _tutorialManager = nullptr;
    const EquipmentsManager* _equipmentsManager = nullptr;
};

// A player with few coins skips the step that upgrades a card, and the step that waits for the upgrade's effects.
class UpgradeEquipTutorialController : public Component {
    REFLECTED(UpgradeEquipTutorialController, Component)
    static void Describe(Fields<UpgradeEquipTutorialController>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_tutorialManager, _inventoriesManager); }

    TutorialManager* _tutorialManager = nullptr;
    const InventoriesManager* _inventoriesManager = nullptr;
    std::string _tutorialSequence, _upgradeTutorialStep, _waitTutorialStep;
};

// The arrow above the first opponent goes when he is knocked out.
class EnemyArrowTutorialController : public Component {
    REFLECTED(EnemyArrowTutorialController, Component)
    static void Describe(Fields<EnemyArrowTutorialController>& fields);

protected:
    void OnEnable() override;

private:
    Ref<Legacy::GuideBotHiding> _guideBotHiding;
    Ref<SceneObject> _tutorialAttow;
};

}  // namespace game
