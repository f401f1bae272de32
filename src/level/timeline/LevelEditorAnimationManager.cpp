#include "level/timeline/LevelEditorAnimationManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/CacheManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/screen/DeleteConfirmationDialog.h"
#include "engine/audio/Sound.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/staging/LevelEditorPlaySound.h"
#include "level/staging/PlayRealtimeSpeech.h"
#include "level/timeline/LevelEditorAnimation.h"

namespace tarnwick
{

void LevelEditorAnimationManager::Describe(TypeOf<LevelEditorAnimationManager>& type)
{
    type.Field("AnimationTemplatePath", &LevelEditorAnimationManager::AnimationTemplatePath);
}

void LevelEditorAnimationManager::Initialize()
{
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    using Self = LevelEditorAnimationManager;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelEditorObjectDeleted, this, &Self::onObjectDeleted);
    events.AddEventListener(GlobalEvents::LevelEditorLevelAboutToSave, this, &Self::onAboutToSave);
    events.AddEventListener(GlobalEvents::LevelEditorLevelSaved, this, &Self::onSaved);
    for (Event<> edited :
         {GlobalEvents::LevelEditorAnimationKeyframeChanged, GlobalEvents::LevelEditorAnimationKeyframesDeleted,
          GlobalEvents::LevelEditorAnimationTrackOrderChanged})
        events.AddEventListener(edited, this, &Self::onEdited);
}

void LevelEditorAnimationManager::onObjectDeleted()
{
    for (LevelEditorAnimation* animation : GetAnimationsInLevel())
        animation->RemoveTracksWithObjectMissing();
}

void LevelEditorAnimationManager::onAboutToSave()
{
    if (HasSelectedAnimation())
        ShowObjectsAtRest();
}

void LevelEditorAnimationManager::onSaved()
{
    if (_selectedAnimation)
        _selectedAnimation->SetCurrentFrame(_selectedAnimation->GetCurrentFrame());
}

/// Marks the level as changed. Otherwise, the editor could be left without saving it.
void LevelEditorAnimationManager::onEdited() { DispatchEvent(GlobalEvents::LevelEditorLevelChanged); }

void LevelEditorAnimationManager::ShowObjectsAtRest()
{
    for (const auto& placed : std::vector(LevelEditorObjectPlacementManager::Instance()->GetAllObjectsInLevel()))
        if (placed)
            placed->RestoreValuesChangedByAnimation();
}

// --- Durations ---

float LevelEditorAnimationManager::GetDurationForPlaySoundKeyframe(const std::string& clipName,
                                                                   const AnimatedPropertyTrack& track)
{
    const AudioClipDefinition* clip = AudioLibrary::Instance()->GetAudioClip(clipName);
    const ObjectPlacedInLevel* target = track.GetTargetObject();
    const LevelEditorPlaySound* player = target ? CacheManager::GetPlaySound(target->Self()) : nullptr;
    return clip && clip->Clip && player ? clip->Clip->Length() / std::max(0.1f, player->Pitch) : -1;
}

float LevelEditorAnimationManager::GetRealtimeSpeechLength(const AnimatedPropertyTrack& track,
                                                           const std::string& keyframe)
{
    const ObjectPlacedInLevel* target = track.GetTargetObject();
    const PlayRealtimeSpeech* speech = target ? target->Find<PlayRealtimeSpeech>() : nullptr;
    return speech ? speech->GetSoundLength(keyframe) : 0;
}

// --- The animation ---

std::vector<LevelEditorAnimation*> LevelEditorAnimationManager::GetAnimationsInLevel() const
{
    auto animations = App::Current().World.All<LevelEditorAnimation>();
    std::ranges::stable_sort(animations, &LevelEditorAnimation::CompareByObjectID);
    return animations;
}

int LevelEditorAnimationManager::GetSelectedAnimationIndex() const
{
    const auto animations = GetAnimationsInLevel();
    const auto found = std::ranges::find(animations, _selectedAnimation.Get());
    return found == animations.end() ? -1 : static_cast<int>(found - animations.begin());
}

void LevelEditorAnimationManager::SelectAnimation(LevelEditorAnimation* animation)
{
    if (LevelEditorAnimation* last = _selectedAnimation)
    {
        // Otherwise, it would keep moving the objects that are about to be restored.
        last->StopPlaying();
        last->DeselectAllTracks();
        last->DeselectAllKeyframes();
    }
    ShowObjectsAtRest();
    _selectedAnimation = animation;
    DispatchEvent(GlobalEvents::LevelEditorAnimationSelectionChanged);
}

void LevelEditorAnimationManager::SelectFirstAnimation()
{
    const auto animations = GetAnimationsInLevel();
    SelectAnimation(animations.empty() ? nullptr : animations.front());
}

LevelEditorAnimation* LevelEditorAnimationManager::CreateNewAnimation()
{
    // They stand side by side, so that each of them can be clicked.
    LevelEditorObjectPlacementManager& placement = *LevelEditorObjectPlacementManager::Instance();
    constexpr float apart = 3;
    Vector3 place;
    const auto others = placement.GetLevelRoot()->AllBelow<LevelEditorAnimation>(Look::Everywhere);
    while (std::ranges::any_of(others, [&](const LevelEditorAnimation* other)
                               { return Distance(other->Position(), place) < apart; }))
        place.X += apart;
    ObjectPlacedInLevel* placed = placement.CreateObjectFromTemplatePath(AnimationTemplatePath);
    if (!placed)
        return nullptr;
    LevelEditorAnimation* animation = placed->Find<LevelEditorAnimation>();
    animation->AnimationName = "Animation " + std::to_string(GetAnimationsInLevel().size());
    placed->Self().SetPosition(place);
    animation->BeginWithoutTracks();
    placed->SetTunableValuesToObjectsCurrentState();
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
    return animation;
}

void LevelEditorAnimationManager::SetCurrentFrameForSelectedAnimation(int targetFrame)
{
    if (!_selectedAnimation)
        return;
    _selectedAnimation->StopPlaying();
    if (targetFrame != _selectedAnimation->GetCurrentFrame())
        _selectedAnimation->SetCurrentFrame(targetFrame);
}

void LevelEditorAnimationManager::RefreshCurrentFrameForSelectedAnimation()
{
    if (_selectedAnimation && !_selectedAnimation->IsPlaying())
        _selectedAnimation->SetCurrentFrame(_selectedAnimation->GetCurrentFrame());
}

// --- Keys ---

void LevelEditorAnimationManager::AddOrUpdatePositionKeyframe(const ObjectPlacedInLevel& placed)
{
    const Vector3 place = placed.Position();
    AddOrUpdateKeyframe(placed, AnimatedPropertyType::Position, place.X, place.Y, place.Z);
}

void LevelEditorAnimationManager::AddOrUpdateRotationKeyframe(const ObjectPlacedInLevel& placed)
{
    const Vector3 angles = placed.Self().LocalEuler();
    AddOrUpdateKeyframe(placed, AnimatedPropertyType::Rotation, angles.X, angles.Y, angles.Z);
}

void LevelEditorAnimationManager::AddOrUpdateScaleKeyframe(const ObjectPlacedInLevel& placed)
{
    const Vector3 scale = placed.Self().LocalScale();
    AddOrUpdateKeyframe(placed, AnimatedPropertyType::Scale, scale.X, scale.Y, scale.Z);
}

void LevelEditorAnimationManager::AddOrUpdateKeyframe(const ObjectPlacedInLevel& placed,
                                                      AnimatedPropertyType propertyType, float x, float y, float z)
{
    if (_selectedAnimation)
        _selectedAnimation->AddOrUpdateVector3KeyframeAtCurrentFrame(placed, propertyType, {x, y, z});
}

void LevelEditorAnimationManager::AddOrUpdateChildRotationKeyFrame(const ObjectPlacedInLevel& placed,
                                                                   const std::string& childName,
                                                                   const Vector3& localEulerAngles, bool isUpperBody)
{
    if (_selectedAnimation)
        _selectedAnimation->AddOrUpdateChildRotationKeyframe(placed.UniqueIndex, childName, localEulerAngles,
                                                             isUpperBody, _selectedAnimation->GetCurrentFrame());
}

void LevelEditorAnimationManager::AddOrUpdateFloatKeyFrame(int uniqueIndex, const std::string& className,
                                                           const std::string& fieldName, float value)
{
    if (_selectedAnimation)
        _selectedAnimation->AddOrUpdateFloatKeyframe(uniqueIndex, className, fieldName, value,
                                                     _selectedAnimation->GetCurrentFrame());
}

void LevelEditorAnimationManager::AddOrUpdateBoolKeyFrame(int uniqueIndex, const std::string& className,
                                                          const std::string& fieldName, bool value)
{
    if (_selectedAnimation)
        _selectedAnimation->AddOrUpdateBoolKeyframe(uniqueIndex, className, fieldName, value,
                                                    _selectedAnimation->GetCurrentFrame());
}

void LevelEditorAnimationManager::AddOrUpdateStringKeyframe(const ObjectPlacedInLevel& placed, const std::string& value,
                                                            AnimatedPropertyType propertyType,
                                                            float timeFromCurrentKeyFrame)
{
    if (!_selectedAnimation)
        return;
    const int frame =
        _selectedAnimation->GetCurrentFrame() + static_cast<int>(std::rint(SamplesPerSecond * timeFromCurrentKeyFrame));
    if (value.empty())
        _selectedAnimation->TryDeleteKeyframeAt(placed.UniqueIndex, propertyType, frame);
    else
        _selectedAnimation->AddOrUpdateStringKeyframe(placed.UniqueIndex, propertyType, value, frame);
}

// --- For the inspector ---

AnimatedPropertyType LevelEditorAnimationManager::GetAnimatedPropertyType(TransformValueType transformValueType)
{
    switch (transformValueType)
    {
    case TransformValueType::Position:
        return AnimatedPropertyType::Position;
    case TransformValueType::Rotation:
        return AnimatedPropertyType::Rotation;
    case TransformValueType::Scale:
        return AnimatedPropertyType::Scale;
    }
    return AnimatedPropertyType::None;
}

bool LevelEditorAnimationManager::HasSelectedAnimationWithTrackFor(TransformValueType transformValueType,
                                                                   const ObjectPlacedInLevel& placed) const
{
    if (!_selectedAnimation)
        return false;
    if (transformValueType == TransformValueType::Rotation && placed.HasChildTransformSelected())
        return _selectedAnimation->GetChildRotationTrackForObject(
            placed.UniqueIndex, AnimatedPropertyType::ChildRotation, placed.GetSelectedChildName());
    return _selectedAnimation->GetTrackForObject(&placed, GetAnimatedPropertyType(transformValueType));
}

bool LevelEditorAnimationManager::HasSelectedAnimationWithFloatTrackFor(const CustomInspectorFloatValue& value) const
{
    const ObjectPlacedInLevel* placed = value.GetObjectPlacedInLevel();
    return _selectedAnimation && placed &&
           _selectedAnimation->GetFloatTrackForObject(placed->UniqueIndex, AnimatedPropertyType::FloatValue,
                                                      value.ClassName, value.FieldName);
}

bool LevelEditorAnimationManager::HasSelectedAnimationWithBoolTrackFor(const CustomInspectorBoolValue& value) const
{
    const ObjectPlacedInLevel* placed = value.GetObjectPlacedInLevel();
    return _selectedAnimation && placed &&
           _selectedAnimation->GetBoolTrackForObject(placed->UniqueIndex, AnimatedPropertyType::BoolValue,
                                                     value.ClassName, value.FieldName);
}

std::string LevelEditorAnimationManager::GetStringValueForSelectedAnimation(const ObjectPlacedInLevel& placed,
                                                                            AnimatedPropertyType propertyType) const
{
    if (!_selectedAnimation)
        return {};
    const auto* track =
        dynamic_cast<const AnimatedStringTrack*>(_selectedAnimation->GetTrackForObject(&placed, propertyType));
    const AnimatedStringKeyframe* key = track ? track->GetValueOn(_selectedAnimation->GetCurrentFrame()) : nullptr;
    return key ? key->Value : "";
}

// --- Selected keys and tracks ---

bool LevelEditorAnimationManager::HasSelectedKeyframes() const
{
    return _selectedAnimation && _selectedAnimation->HasSelectedKeyframes();
}

AnimatedTracks LevelEditorAnimationManager::GetSelectedPropertyTracks() const
{
    return _selectedAnimation ? _selectedAnimation->GetSelectedTracks() : AnimatedTracks();
}

void LevelEditorAnimationManager::DeselectAllTracksOfSelectedAnimation()
{
    if (_selectedAnimation)
        _selectedAnimation->DeselectAllTracks();
}

void LevelEditorAnimationManager::DeselectAllKeyframesForSelectedAnimation()
{
    if (_selectedAnimation)
        _selectedAnimation->DeselectAllKeyframes();
}

void LevelEditorAnimationManager::DeselectKeyframesNotBeloningToObject(int objectID)
{
    if (_selectedAnimation)
        _selectedAnimation->DeselectKeyframesNotBeloningToObject(objectID);
}

std::vector<int> LevelEditorAnimationManager::GetObjectIDsForSelectedKeyframes() const
{
    std::vector<int> objects;
    if (_selectedAnimation)
        for (const auto& track : _selectedAnimation->GetTracks())
            if (!std::ranges::count(objects, track->TargetObjectID) && track->HasSelectedKeyframes())
                objects.push_back(track->TargetObjectID);
    return objects;
}

int LevelEditorAnimationManager::GetMinFrameOfSelectedKeyFrames() const
{
    int first = -1;
    if (_selectedAnimation)
        for (const auto& track : _selectedAnimation->GetTracks())
            for (const auto& keyframe : track->Keyframes)
                if (keyframe->IsSelected() && (first < 0 || keyframe->Frame < first))
                    first = keyframe->Frame;
    return first;
}

void LevelEditorAnimationManager::SynchSceneObjectSelectionToSelectedTracks()
{
    LevelEditorObjectPlacementManager& placement = *LevelEditorObjectPlacementManager::Instance();
    placement.DeselectEverything();
    const AnimatedTracks tracks = GetSelectedPropertyTracks();
    for (const auto& track : tracks)
    {
        const auto* part = tracks.size() == 1 ? dynamic_cast<const AnimatedVector3ChildTrack*>(track.get()) : nullptr;
        placement.SelectObjectWithID(track->TargetObjectID, _selectedAnimation->GetLevelRoot(), false,
                                     part ? part->ChildName : std::string());
    }
}

// --- Timeline commands ---

void LevelEditorAnimationManager::TryPlaceKeyframesForSelectedTracks()
{
    for (const auto& track : GetSelectedPropertyTracks())
        track->TryPlaceKeyframeAtFrame(*_selectedAnimation, _selectedAnimation->GetCurrentFrame());
}

void LevelEditorAnimationManager::DeleteSelectedKeyFrames()
{
    if (_selectedAnimation)
        _selectedAnimation->DeleteSelectedKeyframes();
}

void LevelEditorAnimationManager::TryDeleteCurrentlySelectedPropertyTracks()
{
    if (HasSelectedPropertyTracks())
        LevelEditorUI::Instance()->DeleteConfirmationDialog->Show(
            GetSelectedPropertyTracks(), {this, &LevelEditorAnimationManager::DeleteSelectedPropertyTracks});
}

void LevelEditorAnimationManager::DeleteSelectedPropertyTracks()
{
    if (_selectedAnimation)
        _selectedAnimation->DeleteSelectedProtertyTracks();
}

AnimatedTracks LevelEditorAnimationManager::copyOfSelection() const
{
    AnimatedTracks copies;
    if (_selectedAnimation)
        for (const auto& track : _selectedAnimation->GetTracks())
            if (track->HasSelectedKeyframes())
                copies.emplace_back(AnimatedPropertyTrack::MakeFor(track->PropertyType))
                    ->CopyPropertiesAndSelectedKeyframesFrom(*track);
    return copies;
}

void LevelEditorAnimationManager::CopySelectedKeyframes()
{
    LevelEditorObjectPlacementManager::Instance()->ClearCopiedObjects();
    _copiedTracksWithKeyframes = copyOfSelection();
}

void LevelEditorAnimationManager::PasteKeyframes()
{
    if (_selectedAnimation && HasCopiedKeyframes())
        _selectedAnimation->PasteKeyframes(_copiedTracksWithKeyframes,
                                           LevelEditorObjectPlacementManager::IsCopyFromAnotherLevel());
}

void LevelEditorAnimationManager::DuplicateSelectedFrames()
{
    if (_selectedAnimation)
        _selectedAnimation->PasteKeyframes(copyOfSelection(), false);
}

void LevelEditorAnimationManager::CommitDraggedKeyframeValues(int dragOffset)
{
    if (_selectedAnimation)
        _selectedAnimation->CommitDraggedKeyframeValues(dragOffset);
}

void LevelEditorAnimationManager::TryCommitTrackDragging(const AnimatedPropertyTrack& targetTrack,
                                                         bool isPlacementAbove, bool dragIntoFolder)
{
    if (_selectedAnimation)
        _selectedAnimation->TryCommitTrackDragging(targetTrack, isPlacementAbove, dragIntoFolder);
}

void LevelEditorAnimationManager::TryCreateNewFolderForCurrentAnimation()
{
    if (_selectedAnimation)
        _selectedAnimation->CreateNewFolder();
}

AnimatedTracks LevelEditorAnimationManager::GetAllTracksInFolder(const AnimatedPropertyTrack& folder) const
{
    return _selectedAnimation ? _selectedAnimation->GetAllTracksInFolder(folder) : AnimatedTracks();
}

} // namespace tarnwick
