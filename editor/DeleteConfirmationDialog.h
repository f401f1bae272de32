#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class AnimatedPropertyTrack;
class ObjectPlacedInLevel;

/// Asks before the editor deletes something.
class DeleteConfirmationDialog : public Singleton<DeleteConfirmationDialog>
{
public:
    virtual void Show(const std::vector<Ref<ObjectPlacedInLevel>>& /*selectedSceneObjects*/,
                      Callback<> /*onConfirmDeleteCallback*/)
    {
        NotYet();
    }
    /// For tracks of an animation.
    virtual void Show(const std::vector<std::shared_ptr<AnimatedPropertyTrack>>& /*tracks*/,
                      Callback<> /*onConfirmDeleteCallback*/)
    {
        NotYet();
    }
};

} // namespace tarnwick
