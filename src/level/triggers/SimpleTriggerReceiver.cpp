/*
 * Exposes one list of zone ids to the editor's toggles and answers for that field alone.
 */
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

void SimpleTriggerReceiver::Describe(TypeOf<SimpleTriggerReceiver>& type)
{
    type.Field("ActivationTriggers", &SimpleTriggerReceiver::ActivationTriggers).IncludeInLevelEditor();
}

std::vector<ToggleListOption> SimpleTriggerReceiver::GetOptions(const std::string& fieldName)
{
    // The base ignores the field name, so other fields have to be given an empty list here.
    return HasOptions(fieldName) ? ZoneReceiver::GetOptions(fieldName) : std::vector<ToggleListOption>();
}

bool SimpleTriggerReceiver::IsOptionSelected(const std::string& option, const std::string& fieldName)
{
    return HasOptions(fieldName) && listsZone(ActivationTriggers, option);
}

} // namespace tarnwick
