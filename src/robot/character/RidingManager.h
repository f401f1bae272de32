#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"

namespace tarnwick
{

/// Where players can mount robots, shows the key for it above a robot that is close enough.
class RidingManager : public Singleton<RidingManager>
{
public:
    PooledTemplate PressEHintTemplatePool;

    static void Describe(TypeOf<RidingManager>& type);
    void OnFrame() override;

private:
    Ref<Object> _pressEHint;
};

} // namespace tarnwick
