#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class Label;

/// Reminds the player between fights of unspent skill points.
class UpgradeAvailableText : public Component
{
public:
    Ref<tarnwick::Label> Label;

    static void Describe(TypeOf<UpgradeAvailableText>& type);
    void OnStarted() override;

private:
    void refresh();
    void hide();
};

} // namespace tarnwick
