#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// Marks the template of one icon in the CloneUI.
class CloneUIIcon : public Component
{
};

/// A row of icons, one for each life that the player has left. A life is a clone or a consciousness transfer.
class CloneUI : public Component
{
public:
    Ref<CloneUIIcon> CloneIconTemplate, TeamRevivalTemplate, TransferIconTemplate;

    static void Describe(TypeOf<CloneUI>& type);

    void Show();
    void Hide() { Self().SetActive(false); }

    void OnCreated() override;

private:
    void refreshIcons();
};

} // namespace tarnwick
