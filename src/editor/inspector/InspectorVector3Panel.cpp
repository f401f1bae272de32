/*
 * Lets the player edit the position, rotation or scale of an object through three text fields, by
 * typing or by dragging a label sideways or vertically. A drag only rewrites the text of its
 * field; the panel listens to that text, limits the numbers and writes them to the object, so
 * typing and dragging share one path. In the other direction, editor events make the panel read
 * the object again and fill in the fields. The flag _isRefreshing separates the two directions:
 * while it is set, text changes are not written to the object.
 */
#include "editor/inspector/InspectorVector3Panel.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/inspector/InspectorFields.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/TextInput.h"
#include "level/document/LevelEditorLevelObject.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "ui/UIManager.h"

namespace tarnwick
{

namespace
{
// The smallest positive number that still differs from 0 when shown with two decimals.
constexpr float leastPositive = 0.01f;
} // namespace

// --- InspectorValueDragger ---

void InspectorValueDragger::Describe(TypeOf<InspectorValueDragger>& type)
{
    type.Field("Label", &InspectorValueDragger::Label);
    type.Field("TargetInputField", &InspectorValueDragger::TargetInputField);
    type.Field("MouseOverColor", &InspectorValueDragger::MouseOverColor);
    type.Field("MouseOverScale", &InspectorValueDragger::MouseOverScale);
    type.Field("ValueIncreasePerMouseDiff", &InspectorValueDragger::ValueIncreasePerMouseDiff);
}

// Taken before any highlight is applied, because show(false) restores this colour.
void InspectorValueDragger::OnCreated() { _originalColor = Label->Tint; }

void InspectorValueDragger::show(bool isTouched)
{
    Label->Tint = isTouched ? MouseOverColor : _originalColor;
    Label->Self().SetLocalScale(Vector3::One() * (isTouched ? MouseOverScale : 1));
}

// During a drag the pointer may leave the label, so the highlight stays until OnFrame sees the
// button released.
void InspectorValueDragger::OnPointerExit(const PointerEvent&)
{
    if (!_isDragging)
        show(false);
}

void InspectorValueDragger::OnPointerDown(const PointerEvent& event)
{
    if (event.Button != 0)
        return;
    _isDragging = true;
    // An empty or unreadable field starts the drag from 0.
    _currentDragValue = ToFloat(TargetInputField->Text()).value_or(0);
}

void InspectorValueDragger::OnFrame()
{
    if (!_isDragging)
        return;
    const Input& input = App::Current().Get<Input>();
    const Vector2 way = input.MouseMovement();
    const TextKind kind = TargetInputField->Kind;
    // Moving right raises the value and a positive Y movement lowers it, so a movement of (3, 3)
    // cancels out and leaves the text untouched.
    if (const float change = (way.X - way.Y) * _dragInputValueChangeMultiplier * ValueIncreasePerMouseDiff; change != 0)
    {
        // The sum stays unrounded, so slow drags still add up: two steps of 0.004 from 0 give
        // 0.004, shown as 0, then 0.008, shown as 0.01.
        _currentDragValue += change;
        if (kind == TextKind::Decimal || kind == TextKind::WholeNumber)
        {
            // For decimals, 1.237 becomes 123.7, then 124, then 1.24; whole numbers round to 1.
            // Adding 0.0f turns a negative zero into 0, so that -0.3 in a whole-number field does
            // not become "-0".
            const float finest = kind == TextKind::Decimal ? 100 : 1,
                        number = std::rint(_currentDragValue * finest) / finest + 0.0f;
            TargetInputField->SetText(ToText(number));
            // Continue from the limited value, so that dragging back has an immediate effect.
            if (const float kept = ToFloat(TargetInputField->Text()).value_or(number); kept != number)
                _currentDragValue = kept;
        }
    }
    // Checked after the movement is applied, so the movement of the last frame still counts.
    // Asking the input directly also ends the drag when the button is released away from the
    // label.
    if (!input.IsMouseHeld(0))
    {
        _isDragging = false;
        show(UIManager::Instance()->IsMouseOverUIElement(Label->Self()));
    }
}

// --- InspectorVector3Panel ---

void InspectorVector3Panel::Describe(TypeOf<InspectorVector3Panel>& type)
{
    type.Field("TransformType", &InspectorVector3Panel::TransformType);
    type.Field("InputX", &InspectorVector3Panel::InputX);
    type.Field("InputY", &InspectorVector3Panel::InputY);
    type.Field("InputZ", &InspectorVector3Panel::InputZ);
    type.Field("NormalBackroundColor", &InspectorVector3Panel::NormalBackroundColor);
    type.Field("AnimatedBackroundColor", &InspectorVector3Panel::AnimatedBackroundColor);
    type.Field("PositiveValuesOnly", &InspectorVector3Panel::PositiveValuesOnly);
    type.Field("ValueDraggers", &InspectorVector3Panel::ValueDraggers);
    type.Field("DragInputValueChangeMultiplier", &InspectorVector3Panel::DragInputValueChangeMultiplier);
}

void InspectorVector3Panel::OnCreated()
{
    // The track and selection events matter even if the numbers stay the same, because they can
    // change the background colour.
    for (Event<> event :
         {GlobalEvents::LevelEditorItemMovedScaledOrRotated, GlobalEvents::LevelEditorAnimationCurrentFrameChanged,
          GlobalEvents::LevelEditorAnimationTrackCreated, GlobalEvents::LevelEditorAnimationTrackDeleted,
          GlobalEvents::LevelEditorAnimationSelectionChanged})
        GlobalEventManager::Instance()->AddEventListener(event, this, &InspectorVector3Panel::refreshInputValues);
    for (TextInput* input : inputs())
    {
        input->Changed.Add({*this, [this](const std::string&) { OnXYZValueChangedFromInputField(); }});
        input->EndEdit.Add({*this, [this](const std::string&) { OnXYZValueInputFieldEditEnded(); }});
    }
    for (InspectorValueDragger* dragger : ValueDraggers)
        dragger->SetValueChangeMultiplier(DragInputValueChangeMultiplier);
}

// Without an override, the object's own transform is edited. With one, the numbers come from the
// override, while animation tracks are still looked up for the placed object.
void InspectorVector3Panel::SetObjectToMonitor(ObjectPlacedInLevel& objectPlacedInLevel, Object* transformOverride)
{
    _objectToMonitor = objectPlacedInLevel;
    _objectToMonitorTransform = transformOverride ? *transformOverride : objectPlacedInLevel.Self();
    refreshInputValues();
}

Vector3 InspectorVector3Panel::value() const
{
    const Object& edited = *_objectToMonitorTransform;
    return TransformType == TransformValueType::Position   ? edited.LocalPosition()
           : TransformType == TransformValueType::Rotation ? edited.LocalEuler()
                                                           : edited.LocalScale();
}

void InspectorVector3Panel::refreshInputValues()
{
    if (!_objectToMonitorTransform || !_objectToMonitor)
        return;
    const Vector3 is = value();
    // Keeps the SetText calls below from being taken for edits by the player. The previous state
    // is restored instead of false, so a nested refresh does not end the outer one early.
    const bool wasRefreshing = std::exchange(_isRefreshing, true);
    for (auto [input, number] : {std::pair(InputX.Get(), is.X), {InputY.Get(), is.Y}, {InputZ.Get(), is.Z}})
    {
        const std::string text = InspectorField::Shown(number);
        const std::optional<float> typed = ToFloat(input->Text());
        // Leave text such as "1.0" alone while the player is still typing.
        if (!input->IsTyping() || !typed || InspectorField::Shown(*typed) != text)
            input->SetText(text);
    }
    _isRefreshing = wasRefreshing;
    refreshBackgrounds();
}

// Needs a monitored object; both callers check for it first.
void InspectorVector3Panel::refreshBackgrounds()
{
    const bool isAnimated =
        LevelEditorAnimationManager::Instance()->HasSelectedAnimationWithTrackFor(TransformType, *_objectToMonitor);
    for (TextInput* input : inputs())
        input->Find<Image>()->Tint = isAnimated ? AnimatedBackroundColor : NormalBackroundColor;
}

/// Rotates the object around its centre, like the rotation tool does.
void InspectorVector3Panel::rotateTo(ObjectPlacedInLevel& placed, Object& edited, const Vector3& euler)
{
    // The centre can lie away from the pivot, so turning moves it. With the pivot at 0 and the
    // centre at X = 1, half a turn around Y puts the centre at -1; the slip is 2, and moving the
    // object by 2 brings the centre back to 1.
    const Vector3 middle = placed.GetGlobalMoveCenterPosition();
    placed.OnRotationAboutToChange();
    edited.SetLocalEuler(euler);
    placed.OnRotationChanged();
    const Vector3 slipped = middle - placed.GetGlobalMoveCenterPosition();
    // An overriding transform is only turned, never shifted. Tiny slips are ignored, so that
    // rounding errors do not count as a move.
    if (&edited != &placed.Self() || slipped.Length() <= 0.0001f)
        return;
    placed.OnPositionAboutToChange();
    edited.SetPosition(edited.Position() + slipped);
    placed.OnPositionChanged();
    // The position has changed as well, so panels that listen for this event read their numbers
    // again.
    DispatchEvent(GlobalEvents::LevelEditorItemMovedScaledOrRotated);
}

void InspectorVector3Panel::OnXYZValueChangedFromInputField()
{
    if (_isRefreshing || !_objectToMonitorTransform || !_objectToMonitor)
        return;
    // Starts from the current vector and replaces only the axes whose text differs. Nothing is
    // written to the object until all three fields have been read.
    Vector3 changed = value();
    for (auto [input, number] :
         {std::pair(InputX.Get(), &changed.X), {InputY.Get(), &changed.Y}, {InputZ.Get(), &changed.Z}})
    {
        const std::optional<float> typed = ToFloat(input->Text());
        // One unreadable field, such as a lone "-" during typing, holds back the change for all
        // three axes.
        if (!typed || !std::isfinite(*typed))
            return;
        // A stored 1.23456 shows as 1.23; without this test, editing X would also cut Y and Z down
        // to two decimals.
        if (InspectorField::Shown(*number) == InspectorField::Shown(*typed))
            continue;                                          // the value is more precise than the text
        constexpr float most = LevelEditorTransform::Farthest; // levels store no larger values
        *number = std::clamp(*typed, PositiveValuesOnly ? leastPositive : -most, most);
        // While the player types, the text stays even if the number was limited: with positive
        // values only, "0" on the way to "0.5" stores 0.01 without replacing the text. Otherwise
        // the limited number is written back, which is also what a running drag reads to continue
        // from.
        if (*number != *typed && !input->IsTyping())
        {
            const bool wasRefreshing = std::exchange(_isRefreshing, true);
            input->SetText(InspectorField::Shown(*number));
            _isRefreshing = wasRefreshing;
        }
    }
    ObjectPlacedInLevel& placed = *_objectToMonitor;
    Object& edited = *_objectToMonitorTransform;
    // Each write stands between its AboutToChange and Changed calls, so the object is notified
    // both while it still has the old value and once it has the new one.
    switch (TransformType)
    {
    case TransformValueType::Position:
        placed.OnPositionAboutToChange();
        edited.SetLocalPosition(changed);
        placed.OnPositionChanged();
        break;
    case TransformValueType::Rotation:
        rotateTo(placed, edited, changed);
        break;
    case TransformValueType::Scale:
        placed.OnScaleAboutToChange();
        edited.SetLocalScale(changed);
        placed.OnScaleChanged();
        break;
    }
    refreshBackgrounds();
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
}

} // namespace tarnwick
