#pragma once
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"
#include "engine/ui/PointerReceiver.h"
#include "engine/world/Component.h"
#include "level/timeline/TransformValueType.h"

namespace tarnwick
{

class Label;
class ObjectPlacedInLevel;
class TextInput;

/// Sits on the label of a number. Dragging to the right or upwards increases the number.
class InspectorValueDragger final : public Component, public PointerReceiver, public DragReceiver
{
public:
    Ref<tarnwick::Label> Label;
    Ref<TextInput> TargetInputField;
    Colour MouseOverColor = Colour::White();
    float MouseOverScale = 1;
    /// Increase per pixel.
    float ValueIncreasePerMouseDiff = 0.1f;

    static void Describe(TypeOf<InspectorValueDragger>& type);
    void SetValueChangeMultiplier(float value) { _dragInputValueChangeMultiplier = value; }

    void OnCreated() override;
    void OnFrame() override;
    void OnPointerEnter(const PointerEvent&) override { show(true); }
    void OnPointerExit(const PointerEvent&) override;
    void OnPointerDown(const PointerEvent& event) override;
    bool DragsAtOnce() const override { return true; } // otherwise, the drag would scroll the list

private:
    void show(bool isTouched);

    Colour _originalColor;
    bool _isDragging = false;
    float _dragInputValueChangeMultiplier = 1, _currentDragValue = 0;
};

/// The position, rotation or scale of an object, as three numbers.
class InspectorVector3Panel final : public Component
{
public:
    TransformValueType TransformType = TransformValueType::Position;
    Ref<TextInput> InputX, InputY, InputZ;
    /// The second colour is used while the selected animation controls the value.
    Colour NormalBackroundColor = Colour::White(), AnimatedBackroundColor = Colour::White();
    bool PositiveValuesOnly = false;
    std::vector<Ref<InspectorValueDragger>> ValueDraggers;
    float DragInputValueChangeMultiplier = 1;

    static void Describe(TypeOf<InspectorVector3Panel>& type);
    void OnCreated() override;

    /// Edits the object itself, or `transformOverride` if that is given.
    void SetObjectToMonitor(ObjectPlacedInLevel& objectPlacedInLevel, Object* transformOverride = nullptr);
    void OnXYZValueChangedFromInputField();
    void OnXYZValueInputFieldEditEnded() { refreshInputValues(); }

private:
    std::array<TextInput*, 3> inputs() const { return {InputX, InputY, InputZ}; }
    Vector3 value() const;
    void refreshInputValues();
    void refreshBackgrounds();
    static void rotateTo(ObjectPlacedInLevel& placed, Object& edited, const Vector3& euler);

    Ref<ObjectPlacedInLevel> _objectToMonitor;
    Ref<Object> _objectToMonitorTransform;
    bool _isRefreshing = false;
};

} // namespace tarnwick
