#include "level/objects/CustomInspectorValue.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimationManager.h"

namespace tarnwick
{

namespace
{
template <class V>
void describeStored(TypeOf<V>& type)
{
    type.Field("Value", &V::Value);
    type.Field("ClassName", &V::ClassName);
    type.Field("FieldName", &V::FieldName);
    type.Field("IsHiddenField", &V::IsHiddenField);
    type.Field("IsHiddenFromNonDevEditor", &V::IsHiddenFromNonDevEditor);
    type.Field("ChangesFieldVisibility", &V::ChangesFieldVisibility);
}

template <class V>
void takeSameKind(V& live, const CustomInspectorValue& stored)
{
    if (auto* same = dynamic_cast<const V*>(&stored))
        live.SetValue(same->Value);
}

template <class V, class T>
std::shared_ptr<V> mirrorOf(const FieldInfo& field, void* object)
{
    const T* content = field.As<T>(object);
    if (!content)
        return nullptr;
    auto value = std::make_shared<V>();
    value->Value = *content;
    if constexpr (std::is_base_of_v<InspectorBounds<T>, V>)
    {
        auto bound = [](float limit) { return std::is_same_v<T, int> ? std::rint(limit) : limit; };
        const IncludeInLevelEditor& tag = *field.InLevelEditor;
        if (tag.HasMinValue())
            value->SetMinValue(static_cast<T>(bound(*tag.MinValue)));
        if (tag.HasMaxValue())
            value->SetMaxValue(static_cast<T>(bound(*tag.MaxValue)));
    }
    return value;
}

void mustBeFinite(const CustomInspectorValue& value, std::initializer_list<float> numbers)
{
    for (float number : numbers)
        if (!std::isfinite(number))
            throw std::invalid_argument(value.ClassName + "." + value.FieldName + " is not a finite number");
}
} // namespace

std::shared_ptr<CustomInspectorValue> CustomInspectorValue::Of(Component& component, const FieldInfo& field)
{
    void* object = dynamic_cast<void*>(&component);
    std::shared_ptr<CustomInspectorValue> value;
    if (!(value = mirrorOf<CustomInspectorFloatValue, float>(field, object)) &&
        !(value = mirrorOf<CustomInspectorIntValue, int>(field, object)) &&
        !(value = mirrorOf<CustomInspectorBoolValue, bool>(field, object)) &&
        !(value = mirrorOf<CustomInspectorStringValue, std::string>(field, object)) &&
        !(value = mirrorOf<CustomInspectorColorValue, Colour>(field, object)))
    {
        const std::string tag = field.Type->Tag(App::Current().Types);
        TheLog().Error("Unsupported fieldInfo type: " + tag.substr(0, tag.rfind(", ")));
        return nullptr;
    }
    value->ClassName = component.Type().Name;
    value->FieldName = field.Name;
    value->IsHiddenField = field.InLevelEditor->IsHiddenField;
    value->IsHiddenFromNonDevEditor = field.InLevelEditor->IsHiddenFromNonDevEditor;
    value->ChangesFieldVisibility = field.InLevelEditor->ChangesFieldVisibility;
    value->_component = component;
    value->_field = &field;
    return value;
}

template <class T>
void CustomInspectorValue::setValueOnObject(const T& value)
{
    if (!_component)
        return;
    *_field->As<T>(dynamic_cast<void*>(_component.Get())) = value;
    if (GameModeManager::IsInLevelEditor())
        if (ObjectPlacedInLevel* placed = GetObjectPlacedInLevel())
            placed->OnValueSetOnObject(FieldName);
}

ObjectPlacedInLevel* CustomInspectorValue::GetObjectPlacedInLevel() const
{
    return _component ? _component->Find<ObjectPlacedInLevel>() : nullptr;
}

bool CustomInspectorValue::ShouldHideFromInspector() const
{
    if (IsHiddenField || IsHiddenFromNonDevEditor || _isTemporarilyHidden)
        return true;
    auto* custom = componentAs<ICustomHideFields>();
    return custom && custom->ShouldHideField(FieldName);
}

bool CustomInspectorValue::HasADropdown(const std::string& fieldName) const
{
    auto* options = componentAs<IDropdownOptions>();
    return options && options->HasDropDownForValue(fieldName);
}

bool CustomInspectorValue::ShouldShowDropdown(const std::string& fieldName) const
{
    auto* options = componentAs<IDropdownOptions>();
    return options && options->ShouldShowDropdownOptions(fieldName);
}

std::vector<DropdownOptionData> CustomInspectorValue::GetDropdownOptions(const std::string& fieldName) const
{
    auto* options = componentAs<IDropdownOptions>();
    if (!options)
        throw std::invalid_argument(
            "Make your component implement interface IDropdownOptions to offer dropdown options.");
    return options->GetDropdownOptions(fieldName);
}

void CustomInspectorFloatValue::Describe(TypeOf<CustomInspectorFloatValue>& type)
{
    describeStored(type);
    type.AfterReading(&CustomInspectorFloatValue::checkRead);
}
void CustomInspectorFloatValue::checkRead() { mustBeFinite(*this, {Value}); }
void CustomInspectorFloatValue::SetValue(float value) { setValueOnObject(Value = value); }
void CustomInspectorFloatValue::SetValueFrom(const CustomInspectorValue& stored) { takeSameKind(*this, stored); }

void CustomInspectorFloatValue::TryAddAnimationKeyFrame(float value) const
{
    if (const ObjectPlacedInLevel* placed = GetObjectPlacedInLevel(); placed && CanBeAnimated())
        LevelEditorAnimationManager::Instance()->AddOrUpdateFloatKeyFrame(placed->UniqueIndex, ClassName, FieldName,
                                                                          value);
}

void CustomInspectorIntValue::Describe(TypeOf<CustomInspectorIntValue>& type) { describeStored(type); }
void CustomInspectorIntValue::SetValue(int value) { setValueOnObject(Value = value); }
void CustomInspectorIntValue::SetValueFrom(const CustomInspectorValue& stored) { takeSameKind(*this, stored); }

void CustomInspectorBoolValue::Describe(TypeOf<CustomInspectorBoolValue>& type) { describeStored(type); }
void CustomInspectorBoolValue::SetValue(bool value) { setValueOnObject(Value = value); }
void CustomInspectorBoolValue::SetValueFrom(const CustomInspectorValue& stored) { takeSameKind(*this, stored); }

void CustomInspectorBoolValue::TryAddAnimationKeyFrame(bool value) const
{
    if (const ObjectPlacedInLevel* placed = GetObjectPlacedInLevel(); placed && CanBeAnimated())
        LevelEditorAnimationManager::Instance()->AddOrUpdateBoolKeyFrame(placed->UniqueIndex, ClassName, FieldName,
                                                                         value);
}

void CustomInspectorStringValue::Describe(TypeOf<CustomInspectorStringValue>& type) { describeStored(type); }
void CustomInspectorStringValue::SetValueFrom(const CustomInspectorValue& stored) { takeSameKind(*this, stored); }

void CustomInspectorStringValue::SetValue(std::optional<std::string> value)
{
    Value = std::move(value);
    setValueOnObject(Value.value_or(""));
}

bool CustomInspectorStringValue::HasStringToggleList() const
{
    auto* list = componentAs<IStringToggleList>();
    return list && list->HasOptions(FieldName);
}

std::vector<ToggleListOption> CustomInspectorStringValue::GetStringToggleListOptions() const
{
    auto* list = componentAs<IStringToggleList>();
    return list ? list->GetOptions(FieldName) : std::vector<ToggleListOption>();
}

bool CustomInspectorStringValue::IsStringToggleOptionSelected(const std::string& option) const
{
    auto* list = componentAs<IStringToggleList>();
    return list && list->IsOptionSelected(option, FieldName);
}

void CustomInspectorColorValue::Describe(TypeOf<CustomInspectorColorValue>& type)
{
    describeStored(type);
    type.AfterReading(&CustomInspectorColorValue::checkRead);
}
void CustomInspectorColorValue::checkRead() { mustBeFinite(*this, {Value.R, Value.G, Value.B, Value.A}); }
void CustomInspectorColorValue::SetValue(const Colour& value) { setValueOnObject(Value = value); }
void CustomInspectorColorValue::SetValueFrom(const CustomInspectorValue& stored) { takeSameKind(*this, stored); }

void LevelEditorMethod::TryCallMethod() const
{
    if (Target && (AllowCallingInLevelEditor || !GameModeManager::IsInLevelEditor()))
        MethodInfo->Call(App::Current().Types, dynamic_cast<void*>(Target.Get()), Node());
}

} // namespace tarnwick
