#pragma once
// Finds what lives in scenes: cameras, the duel's controller, places where things hang. Scenes come and go with it, so
// whoever needs it for longer asks to be told:
//
//     _camera = dataManager.GetData<Camera>("Main Camera", [this](Camera* camera) { _camera = camera; }, _onCamera);
//
// An entry is found by the class that both sides name, not by the object's own, and by a text. It reads as none once its
// object is destroyed. Scene objects publish themselves with a provider (data_providers.h) or with SetData.
#include <functional>
#include <string>
#include <string_view>

#include "engine/base/event.h"
#include "engine/base/map.h"
#include "engine/base/type.h"
#include "game/names.h"

namespace game {

class DataManager : public Object {
    REFLECTED(DataManager, Object)
public:
    // Returns the object of this name, or none.
    template <class T>
    T* GetData(std::string_view id) {
        return static_cast<T*>(GetEntry(TypeOf<T>(), id).object.Get());
    }
    // Returns the present object, or none. The callback gets those that are set later, as long as `subscription` lives.
    template <class T>
    T* GetData(std::string_view id, std::function<void(T*)> callback, Subscription& subscription) {
        subscription = SubscribeToDataUpdates<T>(id, std::move(callback));
        return GetData<T>(id);
    }
    template <class T>
    Subscription SubscribeToDataUpdates(std::string_view id, std::function<void(T*)> callback) {
        return GetEntry(TypeOf<T>(), id).OnSet.Subscribe([callback = std::move(callback)](Object* object) {
            callback(static_cast<T*>(object));
        });
    }

    // Replaces an earlier one, and then tells all who asked.
    template <class T>
    void SetData(std::string_view id, T* value) {
        Set(GetEntry(TypeOf<T>(), id), value);
    }
    // Tells nobody.
    template <class T>
    void ResetData(std::string_view id) {
        GetEntry(TypeOf<T>(), id).object = nullptr;
    }

private:
    struct Entry {
        Ref<Object> object;
        Event<Object*> OnSet;
    };
    Entry& GetEntry(const Type& type, std::string_view id) { return _entries[&type][id]; }
    static void Set(Entry& entry, Object* value);

    Map<const Type*, Map<std::string, Entry>> _entries;
};

}  // namespace game
