#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

/// Shows an arrow shortly after the start, but only once per settings file.
class PrivacyPolicyArrowShower : public Component
{
public:
    Ref<Object> ArrowChild;

    static void Describe(TypeOf<PrivacyPolicyArrowShower>& type);

    void OnArrowClicked() { ArrowChild->SetActive(false); }

    void OnCreated() override { ArrowChild->SetActive(false); }
    void OnStarted() override;
};

} // namespace tarnwick
