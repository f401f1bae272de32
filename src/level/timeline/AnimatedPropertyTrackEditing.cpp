/*
 * Creates tracks and carries out the editor's changes to their keys. MakeFor picks the class for a
 * property type; the other functions select, delete, move and copy keys, or place a new one.
 * Functions that change Keyframes directly end by rebuilding the typed key list, as values are
 * read from there. The placing functions do not touch the list themselves: they determine a value,
 * from the track's own keys if it has any and otherwise from the object, and pass it to the
 * animation.
 */
#include "level/objects/ICharacterReference.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

// The choice must agree with canDrive of each class, because checkRead refuses a stored track
// whose class cannot drive its property.
std::shared_ptr<AnimatedPropertyTrack> AnimatedPropertyTrack::MakeFor(AnimatedPropertyType propertyType)
{
    std::shared_ptr<AnimatedPropertyTrack> track;
    switch (propertyType)
    {
    case AnimatedPropertyType::Position:
    case AnimatedPropertyType::Rotation:
    case AnimatedPropertyType::Scale:
        track = std::make_shared<AnimatedVector3Track>();
        break;
    case AnimatedPropertyType::ChildRotation:
        track = std::make_shared<AnimatedVector3ChildTrack>();
        break;
    case AnimatedPropertyType::FloatValue:
        track = std::make_shared<AnimatedFloatTrack>();
        break;
    case AnimatedPropertyType::BoolValue:
        track = std::make_shared<AnimatedBoolTrack>();
        break;
    case AnimatedPropertyType::PlayUpperAnimation:
    case AnimatedPropertyType::PlayLegsAnimation:
    case AnimatedPropertyType::CallMethod:
    case AnimatedPropertyType::Speak:
    case AnimatedPropertyType::PlaySpeechSentence:
    case AnimatedPropertyType::PlaySound:
        track = std::make_shared<AnimatedStringTrack>();
        break;
    default:
        throw std::logic_error("No class mapped to track type: " + EnumName(propertyType));
    }
    // One class serves several properties, such as Position, Rotation and Scale, so the object has
    // to be told which one it drives. The target and any field or body part name are left for the
    // caller to set.
    track->PropertyType = propertyType;
    return track;
}

// --- Selected keys ---

bool AnimatedPropertyTrack::HasSelectedKeyframes() const
{
    return std::ranges::any_of(Keyframes, [](const auto& keyframe) { return keyframe->IsSelected(); });
}

bool AnimatedPropertyTrack::MarkKeyframesBetween(int minFrame, int maxFrame, bool selected)
{
    bool hasChanged = false;
    // Starts at the first key in the range and stops after the last, which needs sorted keys. With
    // keys at 0, 10 and 20, the range 5 to 10 touches only the key at 10. An inverted range
    // touches none.
    for (size_t i = placeFor(minFrame); i < Keyframes.size() && Keyframes[i]->Frame <= maxFrame; ++i)
        hasChanged |= Keyframes[i]->Mark(selected);
    return hasChanged;
}

void AnimatedPropertyTrack::SetSelectedOnKeyframesBetween(int minFrame, int maxFrame, bool selected)
{
    if (MarkKeyframesBetween(minFrame, maxFrame, selected))
        AnimatedPropertyKeyframe::TellSelectionChanged(selected);
}

bool AnimatedPropertyTrack::DeleteSelectedKeyframes()
{
    if (std::erase_if(Keyframes, [](const auto& keyframe) { return keyframe->IsSelected(); }) == 0)
        return false;
    // Without this, the typed list would still point to the deleted keys.
    RefreshKeyframeSubclassList();
    return true;
}

void AnimatedPropertyTrack::MoveSelectedKeyframes(int offset)
{
    // All selected frames must be known before any key is removed. With 10 and 20 selected, 30
    // unselected and an offset of 10, the set becomes 20 and 30, the old key at 30 goes, and the
    // moved keys remain. Selected keys cannot collide with each other, since they all shift by the
    // same amount.
    std::set<int> taken;
    for (const auto& keyframe : Keyframes)
        if (keyframe->IsSelected())
            taken.insert(keyframe->Frame += offset);
    std::erase_if(Keyframes,
                  [&](const auto& keyframe) { return !keyframe->IsSelected() && taken.contains(keyframe->Frame); });
    // Moved keys may have passed unselected ones, and the searches by frame need the order
    // restored.
    std::ranges::sort(Keyframes, {}, [](const auto& keyframe) { return keyframe->Frame; });
    RefreshKeyframeSubclassList();
}

void AnimatedPropertyTrack::CopyPropertiesAndSelectedKeyframesFrom(const AnimatedPropertyTrack& otherTrack)
{
    TargetObjectID = otherTrack.TargetObjectID;
    PropertyType = otherTrack.PropertyType;
    // The other track must not be this one, as its keys would be gone before the loop reads them.
    // The copies keep their frames and their order, so no sorting is needed.
    Keyframes.clear();
    for (const auto& keyframe : otherTrack.Keyframes)
        if (keyframe->IsSelected())
            Keyframes.push_back(keyframe->CreateCopy());
    RefreshKeyframeSubclassList();
}

void AnimatedVector3ChildTrack::CopyPropertiesAndSelectedKeyframesFrom(const AnimatedPropertyTrack& otherTrack)
{
    AnimatedPropertyTrack::CopyPropertiesAndSelectedKeyframesFrom(otherTrack);
    // Requires a track of the same class: a failed cast to a reference throws std::bad_cast.
    const auto& other = dynamic_cast<const AnimatedVector3ChildTrack&>(otherTrack);
    ChildName = other.ChildName, IsUpperBody = other.IsUpperBody;
}

// --- Keys at the current frame. A track without keys uses the object's present state. ---

void AnimatedPropertyTrack::TryPlaceKeyframeAtFrame(LevelEditorAnimation&, int)
{
    // Only folders get here, as the other track classes override this function.
    TheLog().Message("A folder has no keys.");
}

void AnimatedVector3Track::TryPlaceKeyframeAtFrame(LevelEditorAnimation& animation, int frame)
{
    // A key placed between others takes the blended value: with X at 0 on frame 10 and at 10 on
    // frame 20, frame 15 gets 5.
    if (HasAnyKeyframes())
        return animation.AddOrUpdateVector3Keyframe(TargetObjectID, PropertyType, GetValueAt(frame), frame);
    const ObjectPlacedInLevel* target = GetTargetObject();
    if (!target)
        return;
    const Object& object = target->Self();
    animation.AddOrUpdateVector3Keyframe(TargetObjectID, PropertyType,
                                         PropertyType == AnimatedPropertyType::Position   ? object.Position()
                                         : PropertyType == AnimatedPropertyType::Rotation ? object.LocalEuler()
                                                                                          : object.LocalScale(),
                                         frame);
}

void AnimatedVector3ChildTrack::TryPlaceKeyframeAtFrame(LevelEditorAnimation& animation, int frame)
{
    // Stays empty if the object, its robot, the model or the body part is missing, and then no key
    // is placed.
    std::optional<Vector3> value;
    if (HasAnyKeyframes())
        value = GetValueAt(frame);
    else if (const ObjectPlacedInLevel* target = GetTargetObject())
    {
        // The placed object need not be a robot itself. PlayerAnimator, for example, implements
        // this interface and names the robot that it stands for.
        ICharacterReference* reference = target->Find<ICharacterReference>();
        const FirstPersonMover* robot = reference ? reference->GetFirstPersonMover() : nullptr;
        if (robot && robot->HasCharacterModel() && robot->GetCharacterModel()->HasChildBodyPart(ChildName))
            value = robot->GetCharacterModel()->GetChildRotationForBodypart(ChildName).Euler();
    }
    if (value)
        animation.AddOrUpdateChildRotationKeyframe(TargetObjectID, ChildName, *value, IsUpperBody, frame);
}

void AnimatedFloatTrack::TryPlaceKeyframeAtFrame(LevelEditorAnimation& animation, int frame)
{
    const ObjectPlacedInLevel* target = GetTargetObject();
    const CustomInspectorFloatValue* present = target ? target->GetFloatValue(ClassName, FieldName) : nullptr;
    // The track's own keys take precedence over the object's value. Without keys, the condition
    // guarantees that present is not null when it is read below.
    if (HasAnyKeyframes() || present)
        animation.AddOrUpdateFloatKeyframe(TargetObjectID, ClassName, FieldName,
                                           HasAnyKeyframes() ? GetValueAt(frame) : present->Value, frame);
}

void AnimatedBoolTrack::TryPlaceKeyframeAtFrame(LevelEditorAnimation& animation, int frame)
{
    const ObjectPlacedInLevel* target = GetTargetObject();
    const CustomInspectorBoolValue* present = target ? target->GetBoolValue(ClassName, FieldName) : nullptr;
    // Between two keys the new key repeats the earlier one's state, as a bool is not blended.
    if (HasAnyKeyframes() || present)
        animation.AddOrUpdateBoolKeyframe(TargetObjectID, ClassName, FieldName,
                                          HasAnyKeyframes() ? GetValueAt(frame) : present->Value, frame);
}

} // namespace tarnwick
