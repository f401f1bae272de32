#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "engine/render/Material.h"

namespace tarnwick
{

/// Says what the screens round the arena show.
class ArenaTVManager : public Singleton<ArenaTVManager>
{
public:
    std::shared_ptr<Material> CommentatorsMaterial;

    void SetMainChannelMaterial(const std::shared_ptr<Material>&) { NotYet(); }
    void OnLevelEditorCameraChanged(bool /*cameraUseHighDefTexture*/, bool /*isUnlit*/) { NotYet(); }
};

} // namespace tarnwick
