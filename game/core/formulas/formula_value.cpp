/*
 * Connects content and saves with formulas: a formula asset parses its text once it is read, and a
 * number keeps a plain value beside an optional Use, which holds the asset, the parameter values
 * and the owner. SetFormula and SetOwner build a new Use and swap it in instead of changing the
 * present one. FromJson goes through ReadFormula and then ReadOwner; a FormatError caught in those
 * two is thrown on while content loads and only logged otherwise.
 */
#include "game/core/formulas/formula_value.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/similar.h"
#include "engine/base/strings.h"
#include "engine/content/content.h"
#include "engine/scene/container.h"
#include "game/core/attributes/attributable_asset.h"

namespace game {
REGISTER(AttributeFormulaObject)

namespace {

// A reference to an asset is its name, or an object that holds the name. The result is empty when it names nothing.
std::string ReadReference(const Json& json) {
    if (json.IsNull()) return {};
    if (!json.IsMap()) {
        const std::string& name = json.GetText();
        return IsBlank(name) ? std::string() : name;
    }
    // The first of these members that isn't null decides, and it may be nested in turn:
    // {"AssetGUID": "Sparrow"} gives "Sparrow".
    for (const char* member : {"guid", "AssetGUID", "m_AssetGUID"})
        if (!json[member].IsNull()) return ReadReference(json[member]);
    return {};
}

Json WriteReference(const std::string& name) { return name.empty() ? Json() : Json(name); }

}  // namespace

void AttributeFormulaObject::Describe(Fields<AttributeFormulaObject>& fields) {
    fields("formula", &AttributeFormulaObject::_text);
}

void AttributeFormulaObject::AfterRead() { _formula = Formula(_text); }

void AttributeFormulaObject::Inject() const {
    _isInjected = true;
    // Parsing needs no services, but this step does: the application's container must exist by
    // now.
    for (const auto& node : _formula.GetNodes()) Application::Current().container->Inject(*node);
}

void FormulaValue::SetFormula(AttributeFormulaObject& formula, const Map<std::string, float>& parameters) {
    auto use = std::make_shared<Use>();
    use->asset = &formula;
    if (_formula) use->owner = _formula->owner;
    // Values are stored in the formula's order, whatever the map's: for base * growth, {growth: 2,
    // base: 10} becomes 10, 2. Other names are ignored, and a missing one throws before _formula
    // is replaced.
    for (const std::string& name : formula.GetFormula().GetParameters()) {
        const float* value = parameters.Find(name);
        if (!value) throw FormatError("the formula needs a parameter \"" + name + "\"");
        use->parameters.push_back(*value);
    }
    _formula = std::move(use);
}

float FormulaValue::GetParameter(std::string_view name) const {
    const Map<std::string, float> parameters = GetParameters();
    if (const float* value = parameters.Find(name)) return *value;
    throw std::out_of_range("the formula has no parameter \"" + std::string(name) + "\"");
}

Map<std::string, float> FormulaValue::GetParameters() const {
    Map<std::string, float> parameters;
    // The map's size so far is the index of the next value, which works because the parser lists
    // each name once.
    if (IsValid())
        for (const std::string& name : _formula->asset->GetFormula().GetParameters())
            parameters.Add(name, _formula->parameters[parameters.size()]);
    return parameters;
}

void FormulaValue::SetOwner(Ref<IAttributable> owner) {
    // The owner is kept in the Use, so a plain number has no place for one.
    if (!_formula) return;
    auto use = std::make_shared<Use>(*_formula);
    use->owner = std::move(owner);
    _formula = std::move(use);
}

Json FormulaValue::ToJson() const {
    Json::Map parameters;
    for (const auto& [name, value] : GetParameters()) parameters.Add(name, value);
    const auto* owner = _formula ? Cast<AttributableAsset>(_formula->owner.GetObject()) : nullptr;
    return Json::Map{{"_value", _number},
                     {"_attributableReference", WriteReference(owner ? owner->GetReference() : "")},
                     {"_formulaReference", WriteReference(IsValid() ? _formula->asset->GetPath() : "")},
                     {"_parameters", std::move(parameters)}};
}

void FormulaValue::FromJson(const Json& json) {
    if (json.IsNull()) return SetRawValue(0);
    if (!json.IsMap()) return SetRawValue(static_cast<float>(json.GetNumber()));
    // In the short form every other member is a parameter: {"formula": "Damage", "base": 10} sets
    // base to 10.
    if (const Json* formula = json.Find("formula")) {
        Json::Map parameters = json.GetMap();
        parameters.Remove("formula");
        return ReadFormula(ReadReference(*formula), parameters);
    }
    // In the long form a member that is left out leaves its part of the number unchanged.
    for (const auto& [name, value] : json.GetMap()) {
        if (name == "_value")
            _number = static_cast<float>(value.GetNumber());
        else if (name != "_formulaReference" && name != "_parameters" && name != "_attributableReference")
            throw FormatError("a number has no \"" + name +
                              "\"; it has: formula, _value, _formulaReference, _parameters");
    }
    const Json* formula = json.Find("_formulaReference");
    // Without _formulaReference the present formula stays and takes the new parameters; a null one
    // drops it. The owner comes afterwards, because SetOwner does nothing without a formula.
    ReadFormula(formula ? std::optional(ReadReference(*formula)) : std::nullopt, json["_parameters"]);
    if (const Json* owner = json.Find("_attributableReference")) ReadOwner(ReadReference(*owner));
}

void FormulaValue::ReadOwner(const std::string& reference) try {
    if (_formula) SetOwner(reference.empty() ? nullptr : &AttributableAsset::FromReference(reference));
} catch (const FormatError& error) {
    // An entry may be removed from the game while saves still name it.
    if (Content::IsLoading()) throw;
    Log::Error(std::string("A number has lost its owner: ") + error.what());
}

void FormulaValue::ReadFormula(const std::optional<std::string>& reference, const Json& given) try {
    if (reference && reference->empty()) return _formula.reset();
    if (!reference && !IsValid()) return;
    AttributeFormulaObject& formula = reference ? Content::Load<AttributeFormulaObject>(*reference) : *_formula->asset;
    const std::vector<std::string>& known = formula.GetFormula().GetParameters();
    // Starts from the present values, so given ones replace just their namesakes: base 10 and
    // growth 2 with {growth: 3} become 10 and 3. When the formula changes, values whose names
    // still fit carry over.
    Map<std::string, float> parameters = GetParameters();
    if (!given.IsNull())
        for (const auto& [name, value] : given.GetMap()) {
            if (std::ranges::find(known, name) == known.end())
                throw FormatError("the formula has no parameter \"" + name + "\"" +
                                  DidYouMean(name, {known.begin(), known.end()}));
            parameters[name] = static_cast<float>(value.GetNumber());
        }
    SetFormula(formula, parameters);
} catch (const FormatError& error) {
    // Formulas change and go while saves still name them.
    if (Content::IsLoading()) throw;
    Log::Error(std::string("A number stays as it was: ") + error.what());
}

float FormulaValue::Evaluate(const FormulaContext& context) const {
    // Expects a Use to be set; when its asset is gone, the plain value answers instead.
    const AttributeFormulaObject* asset = _formula->asset.Get();
    if (!asset) return _number;
    return asset->Evaluate({context, _formula->parameters, _formula->owner.Get()});
}

}  // namespace game
