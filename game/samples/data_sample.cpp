#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/core/attributes/attributable_asset.h"
#include "game/items/item.h"
#include "game/items/items_config.h"
#include "game/items/rewards/reward.h"
#include "game/ui/framework/data_view.h"

namespace game {

// Hands data to the first view on its object, as a screen would. Content names a reward, a stack or a config's entry.
class DataSample : public Component {
    REFLECTED(DataSample, Component)
    static void Describe(Fields<DataSample>& fields) { FIELDS(_reward, _itemId, _amount, _entry, _interval); }

    void OnEnable() override { StartSequence(Show()); }
    Task<> Show() {
        do {
            co_await NextFrame();
            GetComponent<AbstractDataView>()->Initialize(GetData());
            co_await Seconds(_interval);
        } while (_interval > 0);
    }
    DataRef GetData() const {
        if (_reward) return _reward;
        if (!_entry.empty()) return &AttributableAsset::FromReference(_entry);
        return Make<Item>(_itemId, _amount);
    }

    std::shared_ptr<IReward> _reward;
    UIDRef<ItemsConfig> _itemId;
    int32_t _amount = 0;
    std::string _entry;   // "configs/cases#IronCase"
    float _interval = 0;  // The seconds after which the data is shown again; 0 shows it once.
};
REGISTER(DataSample)

}  // namespace game
