#pragma once
// The data object that a view shows or a step works on, or none. Whoever stores a DataRef keeps the data alive, so the
// caller may drop a reward or price that it made for the view.
//
//     card.Initialize(Make<ItemReward>(...));           // a shared object: the view becomes one of its owners
//     card.Initialize(_itemsManager->GetItemData(id));  // an asset or a part of a scene: it stays with its owner
//     steps.Initialize(DataRef::Box(status));           // a plain value: the steps share one copy
//
//     void NameView::Initialize(DataRef data) {
//         const auto* item = data.As<IAttributable>();  // none for data of any other kind
//         if (!item) return;
//         ...
//         _lastData = std::move(data);
//     }
//
// A bare pointer to any other object doesn't compile, because nothing would keep that object alive: pass the
// std::shared_ptr that owns it.
#include <memory>

#include "engine/base/type.h"
#include "engine/content/asset.h"
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

// The content and the scenes own these objects. A DataRef to one of them reads as none once it is destroyed.
template <class T>
concept OwnedByEngine = std::derived_from<T, Asset> || std::derived_from<T, Component> || std::same_as<T, SceneObject>;

class DataRef {
public:
    DataRef() = default;
    DataRef(std::nullptr_t) {}
    // T is a reflected class, or an interface that one implements.
    template <class T>
    DataRef(std::shared_ptr<T> shared) : _object(dynamic_cast<Object*>(shared.get())), _owned(std::move(shared)) {}
    template <OwnedByEngine T>
    DataRef(T* object) : _object(object) {}
    template <OwnedByEngine T>
    DataRef(const Ref<T>& object) : _object(object.Get()) {}

    // Wraps a copy of a value that is no Object. As finds it by exactly its type.
    template <class T>
        requires(std::is_class_v<T> && !std::derived_from<T, Object>)
    static DataRef Box(T value) {
        DataRef data;
        data._owned = std::make_shared<T>(std::move(value));
        data._boxedType = &interfaceOf<T>;
        return data;
    }

    // Returns the data as a T (a class, an interface or the type of a boxed value), or none when it isn't one.
    template <class T>
    T* As() const {
        if (_boxedType == &interfaceOf<std::remove_const_t<T>>) return static_cast<T*>(_owned.get());
        return Cast<T>(_object.Get());
    }
    // The same, for a caller that needs to own the data too. Returns none for what the content or a scene owns.
    template <class T>
    std::shared_ptr<T> Share() const {
        T* const data = _owned ? As<T>() : nullptr;
        return data ? std::shared_ptr<T>(_owned, data) : nullptr;
    }

    explicit operator bool() const { return GetAddress(); }
    // Two are equal when they refer to the same object, or both to none.
    friend bool operator==(const DataRef& a, const DataRef& b) { return a.GetAddress() == b.GetAddress(); }

private:
    const void* GetAddress() const { return _boxedType ? _owned.get() : _object.Get(); }

    Ref<Object> _object;
    std::shared_ptr<void> _owned;
    const Interface* _boxedType = nullptr;
};

}  // namespace game
