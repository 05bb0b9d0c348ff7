#pragma once
// Some components exist once in a duel, and anybody may ask for them. The scene-object registry remembers them.
#include "engine/application.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "game/services/scene_data/data_manager.h"

namespace game::Legacy {

template <class T>
T* FindSingleton(const char* id) {
    DataManager* dataManager = Application::Current().container->Find<DataManager>();
    return dataManager ? dataManager->GetData<T>(id) : nullptr;
}

// A component that finds another one in its place destroys its own object.
template <class T>
void BecomeSingleton(T& component, const char* id) {
    const T* first = FindSingleton<T>(id);
    if (first && first != &component) return component.GetObject().Destroy();
    if (auto* dataManager = Application::Current().container->Find<DataManager>()) dataManager->SetData(id, &component);
}

}  // namespace game::Legacy
