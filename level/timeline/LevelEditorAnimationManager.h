#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class ObjectPlacedInLevel;

/// Knows the animation that is being edited, and what is selected in it.
class LevelEditorAnimationManager : public Singleton<LevelEditorAnimationManager>
{
public:
    virtual bool HasSelectedAnimation() const
    {
        NotYet();
        return false;
    }
    /// The root of the level that it belongs to.
    Object* GetLevelRootOfSelectedAnimation() const
    {
        NotYet();
        return nullptr;
    }
    std::vector<int> GetObjectIDsOfSelectedKeyframes() const
    {
        NotYet();
        return {};
    }
    void DeselectAllTracksOfSelectedAnimation() { NotYet(); }
    void DeselectKeyframesNotBeloningToObject(int /*uniqueIndex*/) { NotYet(); }
    void ClearCopiedKeyframes() { NotYet(); }

    // Keys at the frame that is shown.
    void AddOrUpdatePositionKeyframe(ObjectPlacedInLevel&) { NotYet(); }
    void AddOrUpdateRotationKeyframe(ObjectPlacedInLevel&) { NotYet(); }
    void AddOrUpdateScaleKeyframe(ObjectPlacedInLevel&) { NotYet(); }
    void AddOrUpdateChildRotationKeyFrame(ObjectPlacedInLevel&, const std::string& /*childName*/,
                                          const Vector3& /*localEulerAngles*/, bool /*isUpperBody*/)
    {
        NotYet();
    }
    void AddOrUpdateFloatKeyFrame(int /*uniqueIndex*/, const std::string& /*className*/,
                                  const std::string& /*fieldName*/, float /*value*/)
    {
        NotYet();
    }
    void AddOrUpdateBoolKeyFrame(int /*uniqueIndex*/, const std::string& /*className*/,
                                 const std::string& /*fieldName*/, bool /*value*/)
    {
        NotYet();
    }
};

} // namespace tarnwick
