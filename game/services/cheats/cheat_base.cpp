/*
 * Builds a cheat's menu entry from its view template and connects the two: CreateView instantiates
 * the template and hands the cheat to the view on it, which then shows the cheat's name. Guard
 * wraps a cheat's actions so that an exception ends in the log.
 */
#include "game/services/cheats/cheat_base.h"

#include <stdexcept>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/label.h"

namespace game {

REGISTER(CheatBase)
void CheatBase::Describe(Fields<CheatBase>& fields) { FIELDS(_cheatName, _cheatGroup, _view); }

void CheatBase::CreateView(SceneObject& parent) {
    if (!_view) return;
    SceneObject& entry = SceneObject::Instantiate(_view.Load(), &parent);
    entry.SetName(std::string(GetType().name));
    // An entry whose template has no such view still appears, but isn't connected to the cheat.
    if (auto* view = entry.GetComponent<BaseCheatView>()) view->Initialize(*this);
}

void CheatBase::Guard(const std::function<void()>& action) const {
    try {
        action();
    } catch (const std::exception&) {
        Log::Exception(Format("in the cheat {0}", GetType().name));
    }
}

// The name isn't taken over, so the cheat keeps its own.
void CheatBase::TakePlaceOf(const CheatBase& other) {
    _cheatGroup = other._cheatGroup;
    _view = other._view;
}

REGISTER(BaseCheatView)
void BaseCheatView::Describe(Fields<BaseCheatView>& fields) { FIELDS(_nameText); }

void BaseCheatView::Initialize(CheatBase& cheat) {
    _cheat = &cheat;
    RefreshName();
}

void BaseCheatView::RefreshName() {
    // Does nothing before Initialize has set the cheat, or when the view has no label.
    if (_cheat && _nameText) _nameText->SetText(_cheat->CheatName());
}

void BaseCheatView::FailOnKind(std::string_view kind) const {
    throw std::logic_error(Format("A {0} can show only a {1}.", GetType().name, kind));
}

}  // namespace game
