#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"

namespace tarnwick
{

/// Where players may mount robots, it shows them the key for it over one that stands near enough.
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
