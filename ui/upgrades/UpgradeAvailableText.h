#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class Label;

/// Between fights it reminds the player of skill points that he has not spent.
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
