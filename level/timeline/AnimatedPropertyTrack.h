#pragma once
#include "engine/world/Ref.h"
#include "level/timeline/AnimatedPropertyKeyframe.h"
#include "level/timeline/AnimatedPropertyType.h"

namespace tarnwick
{

class LevelEditorAnimation;
class ObjectPlacedInLevel;

/// Animates one property of one placed object. Frames are counted from the animation's start; see
/// LevelEditorAnimationManager::SamplesPerSecond.
class AnimatedPropertyTrack
{
public:
    /// The UniqueIndex of the object; -1 for a folder.
    int TargetObjectID = -1;
    AnimatedPropertyType PropertyType = AnimatedPropertyType::None;
    /// By frame, one for each frame at the most, all of the kind that the track is of.
    std::vector<std::shared_ptr<AnimatedPropertyKeyframe>> Keyframes;
    /// It belongs to the nearest folder above it.
    bool IsInFolder = false;

    virtual ~AnimatedPropertyTrack() = default;
    static void Describe(TypeOf<AnimatedPropertyTrack>& type);
    /// A new one of the kind that drives such properties. Throws std::logic_error for none and for a folder.
    static std::shared_ptr<AnimatedPropertyTrack> MakeFor(AnimatedPropertyType propertyType);
    virtual const TypeInfo& TypeIn(Types& types) const = 0;

    void Initialize(LevelEditorAnimation& animation);
    /// May be none; it is looked for again at each question until it is there.
    ObjectPlacedInLevel* GetTargetObject() const;

    bool HasAnyKeyframes() const { return !Keyframes.empty(); }
    int GetMaxFrame() const { return Keyframes.empty() ? 0 : Keyframes.back()->Frame; }
    /// Null where there is none.
    AnimatedPropertyKeyframe* GetKeyframeAt(int frame) const;
    template <class K>
    K& GetOrCreateKeyframe(int frame)
    {
        if (K* there = dynamic_cast<K*>(GetKeyframeAt(frame)))
            return *there;
        auto made = std::make_shared<K>();
        made->Frame = frame;
        Keyframes.insert(Keyframes.begin() + static_cast<ptrdiff_t>(placeFor(frame)), made);
        RefreshKeyframeSubclassList();
        return *made;
    }
    /// After every change of the keyframes, before a value is asked for.
    virtual void RefreshKeyframeSubclassList() {}

    /// For people: "Position", or the name of the value that it drives.
    virtual std::string GetPropertyTypeString() const;
    /// Of the object; empty when that is missing.
    virtual std::string GetObjectDisplayName() const;
    bool IsFolder() const { return PropertyType == AnimatedPropertyType::Folder; }
    virtual bool IsFolderOpen() const { return false; }
    /// The order of an object's tracks: calls come last.
    int GetPropertySortPriority() const;

    /// A robot that it moved moves by itself again; until the animation is played anew.
    void SetDisabled(bool value) { _isDisabled = value; }
    bool IsDisabled() const { return _isDisabled; }
    // In the editor; no level stores it.
    bool IsSelectedInLevelEditor() const { return _isSelected; }
    void SetSelectedInLevelEditor(bool value) { _isSelected = value; }

    // Editing.
    /// Whether it drives that one of several values, or turns that part of a body, which has no class name.
    virtual bool IsFor(std::string_view /*className*/, std::string_view /*fieldName*/) const { return true; }
    virtual void SetFor(const std::string& /*className*/, const std::string& /*fieldName*/) {}
    /// With the value that is shown there. Moments have none to repeat.
    virtual void TryPlaceKeyframeAtFrame(LevelEditorAnimation& animation, int frame);
    /// Becomes a track of the same property, with copies of the keys that are selected there.
    virtual void CopyPropertiesAndSelectedKeyframesFrom(const AnimatedPropertyTrack& otherTrack);
    bool HasSelectedKeyframes() const;
    /// Both ends included; tells it once.
    void SetSelectedOnKeyframesBetween(int minFrame, int maxFrame, bool selected);
    /// The same without a word; false if nothing changed.
    bool MarkKeyframesBetween(int minFrame, int maxFrame, bool selected);
    /// False if there are none.
    bool DeleteSelectedKeyframes();
    /// Those that lie where they come to are replaced.
    void MoveSelectedKeyframes(int offset);

protected:
    /// Which of the properties this kind of track can drive, and whether a key of that kind fits it.
    virtual bool canDrive(AnimatedPropertyType propertyType) const = 0;
    virtual bool takes(const AnimatedPropertyKeyframe& keyframe) const = 0;
    /// Of the first key that does not come before that frame.
    size_t placeFor(int frame) const;

private:
    void checkRead();

    Ref<LevelEditorAnimation> _animation;
    mutable Ref<ObjectPlacedInLevel> _target;
    bool _isDisabled = false, _isSelected = false;
};

/// What tracks with keys of one kind share.
template <class K>
class TrackOf : public AnimatedPropertyTrack
{
public:
    void RefreshKeyframeSubclassList() override;

protected:
    bool takes(const AnimatedPropertyKeyframe& keyframe) const override { return dynamic_cast<const K*>(&keyframe); }

    /// The two keys round a moment, and how far it is from the first to the second.
    struct Between
    {
        const K &Earlier, &Later;
        float Part;
    };
    /// Keys that follow one another frame by frame are a jump and not a way. Throws std::out_of_range without keys.
    Between between(double frame) const;

    std::vector<K*> _keys;
};

// Their values may be asked for between two frames, too, so that what is animated moves as smoothly as all else.

class AnimatedVector3Track : public TrackOf<AnimatedVector3Keyframe>
{
public:
    static void Describe(TypeOf<AnimatedVector3Track>& type);
    const TypeInfo& TypeIn(Types& types) const override { return types.Of<AnimatedVector3Track>(); }
    Vector3 GetValueAt(double frame) const;
    /// Of keys that are angles in degrees: the shortest way from one pose to the next.
    Quaternion GetQuaternionValueAt(double frame) const;
    void TryPlaceKeyframeAtFrame(LevelEditorAnimation& animation, int frame) override;

protected:
    bool canDrive(AnimatedPropertyType propertyType) const override;

private:
    void checkRead();
};

/// Turns a part of a robot's body.
class AnimatedVector3ChildTrack final : public AnimatedVector3Track
{
public:
    std::string ChildName;
    bool IsUpperBody = false;

    static void Describe(TypeOf<AnimatedVector3ChildTrack>& type);
    const TypeInfo& TypeIn(Types& types) const override { return types.Of<AnimatedVector3ChildTrack>(); }
    std::string GetPropertyTypeString() const override { return ChildName + " rotation"; }
    bool IsFor(std::string_view, std::string_view bodyPartName) const override { return ChildName == bodyPartName; }
    void SetFor(const std::string&, const std::string& bodyPartName) override { ChildName = bodyPartName; }
    void TryPlaceKeyframeAtFrame(LevelEditorAnimation& animation, int frame) override;
    void CopyPropertiesAndSelectedKeyframesFrom(const AnimatedPropertyTrack& otherTrack) override;

protected:
    bool canDrive(AnimatedPropertyType type) const override { return type == AnimatedPropertyType::ChildRotation; }
};

/// Drives a field of one of the object's components.
template <class K>
class FieldTrackOf : public TrackOf<K>
{
public:
    std::string ClassName, FieldName;

    std::string GetPropertyTypeString() const override { return FieldName; }
    bool IsFor(std::string_view className, std::string_view fieldName) const override
    {
        return ClassName == className && FieldName == fieldName;
    }
    void SetFor(const std::string& className, const std::string& fieldName) override
    {
        ClassName = className, FieldName = fieldName;
    }
    void CopyPropertiesAndSelectedKeyframesFrom(const AnimatedPropertyTrack& otherTrack) override
    {
        this->AnimatedPropertyTrack::CopyPropertiesAndSelectedKeyframesFrom(otherTrack);
        const auto& other = dynamic_cast<const FieldTrackOf&>(otherTrack);
        SetFor(other.ClassName, other.FieldName);
    }
};

class AnimatedFloatTrack final : public FieldTrackOf<AnimatedFloatKeyframe>
{
public:
    static void Describe(TypeOf<AnimatedFloatTrack>& type);
    const TypeInfo& TypeIn(Types& types) const override { return types.Of<AnimatedFloatTrack>(); }
    float GetValueAt(double frame) const;
    void TryPlaceKeyframeAtFrame(LevelEditorAnimation& animation, int frame) override;

protected:
    bool canDrive(AnimatedPropertyType type) const override { return type == AnimatedPropertyType::FloatValue; }

private:
    void checkRead();
};

class AnimatedBoolTrack final : public FieldTrackOf<AnimatedBoolKeyframe>
{
public:
    static void Describe(TypeOf<AnimatedBoolTrack>& type);
    const TypeInfo& TypeIn(Types& types) const override { return types.Of<AnimatedBoolTrack>(); }
    /// That of the last key so far; before the first one, that of the first.
    bool GetValueAt(double frame) const;
    void TryPlaceKeyframeAtFrame(LevelEditorAnimation& animation, int frame) override;

protected:
    bool canDrive(AnimatedPropertyType type) const override { return type == AnimatedPropertyType::BoolValue; }
};

/// Its keys are moments: a call, a sound, an animation that begins. Answers may be null.
class AnimatedStringTrack final : public TrackOf<AnimatedStringKeyframe>
{
public:
    using Keys = std::vector<const AnimatedStringKeyframe*>;

    static void Describe(TypeOf<AnimatedStringTrack>& type);
    const TypeInfo& TypeIn(Types& types) const override { return types.Of<AnimatedStringTrack>(); }
    const AnimatedStringKeyframe* GetValueOn(int frame) const;
    const AnimatedStringKeyframe* GetValueBeforeOrOn(int frame) const;
    const AnimatedStringKeyframe* GetKeyframeAfter(int frame) const;
    /// Appends what was passed since `lastFrameRendered`, which itself is over. When the present frame is an earlier
    /// one, the animation has begun again: the rest of the old round comes first.
    void WriteAllValuesToBuffer(int lastFrameRendered, int currentFrame, Keys& buffer) const;
    /// The last one of those.
    const AnimatedStringKeyframe* GetLatestValue(int lastFrameRendered, int currentFrame) const;
    void TryPlaceKeyframeAtFrame(LevelEditorAnimation&, int) override {}

protected:
    bool canDrive(AnimatedPropertyType propertyType) const override;

private:
    auto firstAfter(int frame) const
    {
        return std::ranges::upper_bound(_keys, frame, {}, &AnimatedStringKeyframe::Frame);
    }
};

/// Groups the tracks below it in the editor.
class AnimatedTracksFolder final : public AnimatedPropertyTrack
{
public:
    std::string FolderName;
    bool IsOpen = false;

    static void Describe(TypeOf<AnimatedTracksFolder>& type);
    const TypeInfo& TypeIn(Types& types) const override { return types.Of<AnimatedTracksFolder>(); }
    std::string GetObjectDisplayName() const override { return FolderName; }
    bool IsFolderOpen() const override { return IsOpen; }

protected:
    bool canDrive(AnimatedPropertyType type) const override { return type == AnimatedPropertyType::Folder; }
    bool takes(const AnimatedPropertyKeyframe&) const override { return false; }
};

using AnimatedTracks = std::vector<std::shared_ptr<AnimatedPropertyTrack>>;

// As levels store them: a text within the level's own.
/// An empty text gives none. Throws DataError for one that makes no sense; keys that are double, or lie before the
/// beginning, are left out.
AnimatedTracks ReadTrackData(const std::string& text);
std::string WriteTrackData(const AnimatedTracks& tracks);

} // namespace tarnwick
