#include "ui/title/PrivacyPolicyArrowShower.h"

#include "core/settings/SettingsManager.h"

namespace tarnwick
{

void PrivacyPolicyArrowShower::Describe(TypeOf<PrivacyPolicyArrowShower>& type)
{
    type.Field("ArrowChild", &PrivacyPolicyArrowShower::ArrowChild);
    type.Method("OnArrowClicked", &PrivacyPolicyArrowShower::OnArrowClicked);
}

void PrivacyPolicyArrowShower::OnStarted()
{
    After(0.5,
          [this]
          {
              SettingsManager& settings = *SettingsManager::Instance();
              ArrowChild->SetActive(!settings.HasSeenPrivacyPolicyArrow());
              if (!settings.HasSeenPrivacyPolicyArrow())
                  settings.SetHasSeenPrivacyPolicyArrow();
          });
}

} // namespace tarnwick
