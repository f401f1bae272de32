#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimation.h"
#include <climits>
#include <set>

namespace tarnwick
{

// --- Finding ---

AnimatedPropertyTrack* LevelEditorAnimation::findTrack(int objectID, AnimatedPropertyType propertyType,
                                                       std::string_view className, std::string_view fieldName) const
{
    for (const auto& track : _tracks)
        if (track->TargetObjectID == objectID && track->PropertyType == propertyType &&
            track->IsFor(className, fieldName))
            return track.get();
    return nullptr;
}

AnimatedPropertyTrack* LevelEditorAnimation::GetTrackForObject(int objectID, AnimatedPropertyType propertyType) const
{
    for (const auto& track : _tracks)
        if (track->TargetObjectID == objectID && track->PropertyType == propertyType)
            return track.get();
    return nullptr;
}

AnimatedPropertyTrack* LevelEditorAnimation::GetTrackForObject(const ObjectPlacedInLevel* object,
                                                               AnimatedPropertyType propertyType) const
{
    return object ? GetTrackForObject(object->UniqueIndex, propertyType) : nullptr;
}

AnimatedVector3ChildTrack* LevelEditorAnimation::GetChildRotationTrackForObject(int objectID,
                                                                                AnimatedPropertyType propertyType,
                                                                                std::string_view bodyPartName) const
{
    return dynamic_cast<AnimatedVector3ChildTrack*>(findTrack(objectID, propertyType, {}, bodyPartName));
}

AnimatedFloatTrack* LevelEditorAnimation::GetFloatTrackForObject(int objectID, AnimatedPropertyType propertyType,
                                                                 std::string_view className,
                                                                 std::string_view fieldName) const
{
    return dynamic_cast<AnimatedFloatTrack*>(findTrack(objectID, propertyType, className, fieldName));
}

AnimatedBoolTrack* LevelEditorAnimation::GetBoolTrackForObject(int objectID, AnimatedPropertyType propertyType,
                                                               std::string_view className,
                                                               std::string_view fieldName) const
{
    return dynamic_cast<AnimatedBoolTrack*>(findTrack(objectID, propertyType, className, fieldName));
}

AnimatedTracks LevelEditorAnimation::GetSelectedTracks() const
{
    AnimatedTracks selected;
    std::ranges::copy_if(_tracks, std::back_inserter(selected),
                         [](const auto& track) { return track->IsSelectedInLevelEditor(); });
    return selected;
}

AnimatedTracks LevelEditorAnimation::GetAllTracksInFolder(const AnimatedPropertyTrack& folder) const
{
    auto first = std::ranges::find(_tracks, &folder, [](const auto& track) { return track.get(); });
    if (first != _tracks.end())
        ++first;
    return {first, std::find_if(first, _tracks.end(),
                                [](const auto& track) { return track->IsFolder() || !track->IsInFolder; })};
}

bool LevelEditorAnimation::IsFirstTrackForObject(const AnimatedPropertyTrack& track) const
{
    const auto first =
        std::ranges::find(_tracks, track.TargetObjectID, [](const auto& other) { return other->TargetObjectID; });
    return first != _tracks.end() && first->get() == &track;
}

bool LevelEditorAnimation::IsLastTrackForObject(const AnimatedPropertyTrack& track) const
{
    const auto last = std::find_if(_tracks.rbegin(), _tracks.rend(),
                                   [&](const auto& other) { return other->TargetObjectID == track.TargetObjectID; });
    return last != _tracks.rend() && last->get() == &track;
}

bool LevelEditorAnimation::HasSelectedKeyframes() const
{
    return std::ranges::any_of(_tracks, [](const auto& track) { return track->HasSelectedKeyframes(); });
}

bool LevelEditorAnimation::CompareByObjectID(const LevelEditorAnimation* a, const LevelEditorAnimation* b)
{
    const auto index = [](const LevelEditorAnimation* animation)
    {
        const ObjectPlacedInLevel* placed = animation->GetObjectPlacedInLevel();
        return placed ? placed->UniqueIndex : 0;
    };
    return index(a) > index(b);
}

// --- New tracks ---

void LevelEditorAnimation::BeginWithoutTracks()
{
    _tracks.clear();
    _hasTracks = true;
    refreshKeyframes();
}

AnimatedPropertyTrack& LevelEditorAnimation::addTrack(int objectID, AnimatedPropertyType propertyType,
                                                      const std::string& className, const std::string& fieldName)
{
    auto made = AnimatedPropertyTrack::MakeFor(propertyType);
    made->TargetObjectID = objectID;
    made->SetFor(className, fieldName);
    auto place = _tracks.end();
    bool isBeforeAnother = false;
    for (auto track = _tracks.begin(); track != _tracks.end() && !isBeforeAnother; ++track)
    {
        if ((*track)->TargetObjectID != objectID)
            continue;
        made->IsInFolder = (*track)->IsInFolder;
        isBeforeAnother = (*track)->GetPropertySortPriority() > made->GetPropertySortPriority();
        place = isBeforeAnother ? track : track + 1;
    }
    made->Initialize(*this);
    _hasNewTracks = true;
    return **_tracks.insert(place, std::move(made));
}

void LevelEditorAnimation::tellTrackAdded() const
{
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->LevelEditorTrackCreated);
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
}

AnimatedPropertyTrack& LevelEditorAnimation::CreateTrackForObject(int objectID, AnimatedPropertyType propertyType,
                                                                  const std::string& className,
                                                                  const std::string& fieldName)
{
    AnimatedPropertyTrack& track = addTrack(objectID, propertyType, className, fieldName);
    _hasNewTracks = false;
    tellTrackAdded();
    return track;
}

AnimatedPropertyTrack& LevelEditorAnimation::CreateTrackForObject(const ObjectPlacedInLevel& object,
                                                                  AnimatedPropertyType propertyType,
                                                                  const std::string& className,
                                                                  const std::string& fieldName)
{
    return CreateTrackForObject(object.UniqueIndex, propertyType, className, fieldName);
}

AnimatedTracksFolder& LevelEditorAnimation::CreateNewFolder()
{
    auto folder = std::make_shared<AnimatedTracksFolder>();
    folder->PropertyType = AnimatedPropertyType::Folder;
    folder->FolderName = "New Folder";
    folder->IsOpen = true;
    folder->Initialize(*this);
    _tracks.push_back(folder);
    tellTrackAdded();
    DispatchEvent(GlobalEvents::LevelEditorAnimationTrackCreated);
    return *folder;
}

// --- New keys ---

template <class K, class T>
AnimatedPropertyKeyframe& LevelEditorAnimation::putKey(int objectID, AnimatedPropertyType propertyType, const T& value,
                                                       int frame, const std::string& className,
                                                       const std::string& fieldName)
{
    AnimatedPropertyTrack* track = findTrack(objectID, propertyType, className, fieldName);
    K& keyframe = (track ? *track : addTrack(objectID, propertyType, className, fieldName))
                      .template GetOrCreateKeyframe<K>(std::max(frame, 0));
    keyframe.Value = value;
    if constexpr (std::is_same_v<T, Vector3>) // a distant object must not make the whole animation unreadable
    {
        const Vector3 farthest = Vector3::One() * LevelEditorTransform::Farthest;
        keyframe.Value = Max(-farthest, Min(value, farthest));
    }
    return keyframe;
}

template <class K, class T>
AnimatedPropertyKeyframe* LevelEditorAnimation::putValue(int objectID, const std::string& className,
                                                         const std::string& fieldName, const T& value, int frame)
{
    ObjectPlacedInLevel* object =
        LevelEditorObjectPlacementManager::Instance()->GetObjectWithID(objectID, GetLevelRoot());
    if (!object)
        return nullptr;
    constexpr bool isNumber = std::is_same_v<K, AnimatedFloatKeyframe>;
    if constexpr (isNumber)
        object->OnFloatValueAboutToChangeFromAnimation(className, fieldName);
    else
        object->OnBoolValueAboutToChangeFromAnimation(className, fieldName);
    return &putKey<K>(objectID, isNumber ? AnimatedPropertyType::FloatValue : AnimatedPropertyType::BoolValue, value,
                      frame, className, fieldName);
}

void LevelEditorAnimation::tellKeyframesChanged()
{
    if (std::exchange(_hasNewTracks, false))
    {
        tellTrackAdded();
        DispatchEvent(GlobalEvents::LevelEditorAnimationTrackCreated);
    }
    DispatchEvent(GlobalEvents::LevelEditorAnimationKeyframeChanged);
}

void LevelEditorAnimation::AddOrUpdateVector3Keyframe(int objectID, AnimatedPropertyType propertyType,
                                                      const Vector3& value, int frame)
{
    putKey<AnimatedVector3Keyframe>(objectID, propertyType, value, frame);
    tellKeyframesChanged();
}

void LevelEditorAnimation::AddOrUpdateVector3KeyframeAtCurrentFrame(int objectID, AnimatedPropertyType propertyType,
                                                                    const Vector3& value)
{
    AddOrUpdateVector3Keyframe(objectID, propertyType, value, _currentFrame);
}

void LevelEditorAnimation::AddOrUpdateVector3KeyframeAtCurrentFrame(const ObjectPlacedInLevel& object,
                                                                    AnimatedPropertyType propertyType,
                                                                    const Vector3& value)
{
    putKey<AnimatedVector3Keyframe>(object.UniqueIndex, propertyType, value, _currentFrame);
    if (_currentFrame != 0 && GetTrackForObject(&object, propertyType)->Keyframes.size() == 1)
        putKey<AnimatedVector3Keyframe>(object.UniqueIndex, propertyType, object.GetValueBeforeAnimation(propertyType),
                                        0);
    tellKeyframesChanged();
}

void LevelEditorAnimation::AddOrUpdateChildRotationKeyframe(int objectID, const std::string& bodyPartName,
                                                            const Vector3& value, bool isUpperBody, int frame)
{
    constexpr auto type = AnimatedPropertyType::ChildRotation;
    const bool isNew = !findTrack(objectID, type, {}, bodyPartName);
    putKey<AnimatedVector3Keyframe>(objectID, type, value, frame, {}, bodyPartName);
    if (isNew)
        GetChildRotationTrackForObject(objectID, type, bodyPartName)->IsUpperBody = isUpperBody;
    tellKeyframesChanged();
}

void LevelEditorAnimation::AddOrUpdateStringKeyframe(int objectID, AnimatedPropertyType propertyType,
                                                     const std::string& value, int frame)
{
    putKey<AnimatedStringKeyframe>(objectID, propertyType, value, frame);
    tellKeyframesChanged();
}

void LevelEditorAnimation::AddOrUpdateFloatKeyframe(int objectID, const std::string& className,
                                                    const std::string& fieldName, float value, int frame)
{
    if (putValue<AnimatedFloatKeyframe>(objectID, className, fieldName, value, frame))
        tellKeyframesChanged();
}

void LevelEditorAnimation::AddOrUpdateBoolKeyframe(int objectID, const std::string& className,
                                                   const std::string& fieldName, bool value, int frame)
{
    if (putValue<AnimatedBoolKeyframe>(objectID, className, fieldName, value, frame))
        tellKeyframesChanged();
}

// --- The selection ---

void LevelEditorAnimation::TrySelectKeyFrameAt(int objectID, AnimatedPropertyType propertyType, int frame)
{
    const AnimatedPropertyTrack* track = GetTrackForObject(objectID, propertyType);
    if (AnimatedPropertyKeyframe* keyframe = track ? track->GetKeyframeAt(frame) : nullptr)
        keyframe->SetSelected(true);
}

void LevelEditorAnimation::DeselectAllKeyframes() { DeselectKeyframesNotBeloningToObject(INT_MIN); }

void LevelEditorAnimation::DeselectKeyframesNotBeloningToObject(int objectID)
{
    bool hasChanged = false;
    for (const auto& track : _tracks)
        if (track->TargetObjectID != objectID)
            hasChanged |= track->MarkKeyframesBetween(INT_MIN, INT_MAX, false);
    if (hasChanged)
        AnimatedPropertyKeyframe::TellSelectionChanged(false);
}

void LevelEditorAnimation::DeselectAllTracks()
{
    for (const auto& track : _tracks)
        track->SetSelectedInLevelEditor(false);
    DispatchEvent(GlobalEvents::LevelEditorTrackSelectionChanged);
}

// --- Deleting ---

/// Updates the objects to the current frame, unless the animation is playing and does so anyway.
void LevelEditorAnimation::showAgain()
{
    if (!_isPlaying)
        SetCurrentFrame(_currentFrame);
}

void LevelEditorAnimation::DeleteSelectedKeyframes()
{
    bool hasDeleted = false;
    for (const auto& track : _tracks)
        hasDeleted |= track->DeleteSelectedKeyframes();
    if (!hasDeleted)
        return;
    DispatchEvent(GlobalEvents::LevelEditorAnimationKeyframesDeleted);
    showAgain();
}

void LevelEditorAnimation::TryDeleteKeyframeAt(int objectID, AnimatedPropertyType propertyType, int frame)
{
    AnimatedPropertyTrack* track = GetTrackForObject(objectID, propertyType);
    if (!track || std::erase_if(track->Keyframes, [&](const auto& keyframe) { return keyframe->Frame == frame; }) == 0)
        return;
    track->RefreshKeyframeSubclassList();
    DispatchEvent(GlobalEvents::LevelEditorAnimationKeyframesDeleted);
}

void LevelEditorAnimation::DeleteSelectedProtertyTracks()
{
    for (const auto& track : GetSelectedTracks())
        if (track->IsFolder())
            for (const auto& inside : GetAllTracksInFolder(*track))
                inside->SetSelectedInLevelEditor(true);
    std::erase_if(_tracks, [](const auto& track) { return track->IsSelectedInLevelEditor(); });
    refreshKeyframes();
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
    DispatchEvent(GlobalEvents::LevelEditorAnimationTrackDeleted);
}

void LevelEditorAnimation::RemoveTracksWithObjectMissing()
{
    const auto isMissing = [](const auto& track)
    {
        return !track->IsFolder() && !track->GetTargetObject() &&
               !LevelEditorDataManager::Instance()->HasUnknownObject(track->TargetObjectID);
    };
    if (std::erase_if(_tracks, isMissing) == 0)
        return;
    refreshKeyframes();
    DispatchEvent(GlobalEvents::LevelEditorAnimationTrackDeleted);
}

// --- Moving and copying ---

void LevelEditorAnimation::CommitDraggedKeyframeValues(int dragOffset)
{
    for (const auto& track : _tracks)
        for (const auto& keyframe : track->Keyframes)
            if (keyframe->IsSelected())
                dragOffset = std::max(dragOffset, -keyframe->Frame);
    for (const auto& track : _tracks)
        track->MoveSelectedKeyframes(dragOffset);
    DispatchEvent(GlobalEvents::LevelEditorAnimationKeyframeChanged);
    showAgain();
}

AnimatedPropertyKeyframe* LevelEditorAnimation::putCopy(const AnimatedPropertyTrack& copied,
                                                        const AnimatedPropertyKeyframe& keyframe, int objectID,
                                                        int frame)
{
    if (const auto* vector = dynamic_cast<const AnimatedVector3Keyframe*>(&keyframe))
    {
        const auto* part = dynamic_cast<const AnimatedVector3ChildTrack*>(&copied);
        if (!part)
            return &putKey<AnimatedVector3Keyframe>(objectID, copied.PropertyType, vector->Value, frame);
        AnimatedPropertyKeyframe& put =
            putKey<AnimatedVector3Keyframe>(objectID, copied.PropertyType, vector->Value, frame, {}, part->ChildName);
        GetChildRotationTrackForObject(objectID, copied.PropertyType, part->ChildName)->IsUpperBody = part->IsUpperBody;
        return &put;
    }
    if (const auto* text = dynamic_cast<const AnimatedStringKeyframe*>(&keyframe))
        return &putKey<AnimatedStringKeyframe>(objectID, copied.PropertyType, text->Value, frame);
    if (const auto* number = dynamic_cast<const AnimatedFloatKeyframe*>(&keyframe))
    {
        const auto& track = dynamic_cast<const AnimatedFloatTrack&>(copied);
        return putValue<AnimatedFloatKeyframe>(objectID, track.ClassName, track.FieldName, number->Value, frame);
    }
    if (const auto* flag = dynamic_cast<const AnimatedBoolKeyframe*>(&keyframe))
    {
        const auto& track = dynamic_cast<const AnimatedBoolTrack&>(copied);
        return putValue<AnimatedBoolKeyframe>(objectID, track.ClassName, track.FieldName, flag->Value, frame);
    }
    throw std::logic_error("Paste method not implemented for keyframe type: " +
                           keyframe.TypeIn(App::Current().Types).Name);
}

void LevelEditorAnimation::PasteKeyframes(const AnimatedTracks& copiedTracks, bool isInAnotherLevel)
{
    DeselectAllKeyframes();
    std::set<int> sources;
    int earliest = INT_MAX;
    for (const auto& track : copiedTracks)
    {
        sources.insert(track->TargetObjectID);
        for (const auto& keyframe : track->Keyframes)
            earliest = std::min(earliest, keyframe->Frame);
    }
    const auto& selected = LevelEditorObjectPlacementManager::Instance()->GetSelectedSceneObjects();
    const bool goesToSelected = sources.size() == 1 && InputManager::IsAltKeyDown() && selected.size() == 1;
    if (isInAnotherLevel && !goesToSelected)
        return;
    bool hasPasted = false;
    for (const auto& track : copiedTracks)
    {
        const int objectID = goesToSelected ? selected.front()->UniqueIndex : track->TargetObjectID;
        for (const auto& keyframe : track->Keyframes)
            if (AnimatedPropertyKeyframe* put =
                    putCopy(*track, *keyframe, objectID, _currentFrame + keyframe->Frame - earliest))
            {
                put->Mark(true);
                hasPasted = true;
            }
    }
    if (!hasPasted)
        return;
    tellKeyframesChanged();
    AnimatedPropertyKeyframe::TellSelectionChanged(true);
    showAgain();
}

void LevelEditorAnimation::AnimateCopies(const std::map<int, int>& copies, bool isInAnotherLevel)
{
    readTracks();
    if (isInAnotherLevel)
        std::erase_if(_tracks,
                      [&](const auto& track) { return !track->IsFolder() && !copies.contains(track->TargetObjectID); });
    for (const auto& track : _tracks)
        if (const auto copy = copies.find(track->TargetObjectID); copy != copies.end())
            track->TargetObjectID = copy->second;
    StoreTracks();
}

void LevelEditorAnimation::TryCommitTrackDragging(const AnimatedPropertyTrack& dragTargetTrack, bool isPlacementAbove,
                                                  bool dragIntoFolder)
{
    std::set<int> objects;
    for (const auto& track : GetSelectedTracks())
        objects.insert(track->TargetObjectID);
    if (objects.empty())
        return;
    AnimatedTracks moved, loose, rest;
    bool isCarried = false;
    for (const auto& track : _tracks)
    {
        isCarried = track->IsFolder() ? track->IsSelectedInLevelEditor() : isCarried && track->IsInFolder;
        const bool moves = isCarried || (!track->IsFolder() && objects.contains(track->TargetObjectID));
        (moves ? moved : rest).push_back(track);
        if (moves && !isCarried)
            loose.push_back(track);
    }
    auto place = std::ranges::find(rest, &dragTargetTrack, [](const auto& track) { return track.get(); });
    if (place == rest.end())
        return;
    for (const auto& track : loose)
        track->IsInFolder = dragIntoFolder;
    if (!isPlacementAbove)
        ++place;
    // Tracks inserted between a folder and its contents would separate them.
    if (!dragIntoFolder || loose.size() < moved.size())
        place = std::find_if(place, rest.end(), [](const auto& track) { return !track->IsInFolder; });
    rest.insert(place, moved.begin(), moved.end());
    _tracks = std::move(rest);
    DispatchEvent(GlobalEvents::LevelEditorAnimationTrackOrderChanged);
}

} // namespace tarnwick
