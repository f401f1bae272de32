#include "level/triggers/CrossSceneTriggers.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/world/App.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

void CrossSceneTriggerDispatcher::Describe(TypeOf<CrossSceneTriggerDispatcher>& type)
{
    using Self = CrossSceneTriggerDispatcher;
    type.Field("DispatchFor", &Self::DispatchFor).IncludeInLevelEditor();
    type.Field("CrossSceneTriggerID", &Self::CrossSceneTriggerID).IncludeInLevelEditor();
    type.Method("Dispatch", &Self::Dispatch).CallFromAnimation();
}

void CrossSceneTriggerDispatcher::Dispatch()
{
    if (Self().IsActive())
        GlobalEventManager::Instance()->Dispatch(GlobalEvents::CrossSceneTriggerDispatched, CrossSceneTriggerID);
}

void CrossSceneTriggerReceiver::Describe(TypeOf<CrossSceneTriggerReceiver>& type)
{
    type.Base<LevelEditorBaseTrigger>();
    type.Field("CrossSceneTriggerID", &CrossSceneTriggerReceiver::CrossSceneTriggerID).IncludeInLevelEditor();
}

void CrossSceneTriggerReceiver::addEventListeners()
{
    LevelEditorBaseTrigger::addEventListeners();
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::CrossSceneTriggerDispatched, this,
                                                     &CrossSceneTriggerReceiver::onCrossSceneTriggerDispatched);
}

void CrossSceneTriggerReceiver::onCrossSceneTriggerDispatched(std::string crossSceneTriggerID)
{
    if (crossSceneTriggerID == CrossSceneTriggerID)
        triggerAllReceiversAndEnemies(false);
}

namespace
{
struct CrossSceneObjects
{
    std::map<std::string, Ref<Object>> ByName;
};
} // namespace

void CrossSceneIntantiator::Describe(TypeOf<CrossSceneIntantiator>& type)
{
    type.Field("UniqueName", &CrossSceneIntantiator::UniqueName);
    type.Field("TemplateToInstantiate", &CrossSceneIntantiator::TemplateToInstantiate);
}

void CrossSceneIntantiator::OnCreated()
{
    App& app = App::Current();
    Ref<Object>& there = app.Kept<CrossSceneObjects>().ByName[UniqueName];
    if (!there && TemplateToInstantiate)
    {
        there = app.World.Instantiate(*TemplateToInstantiate);
        there->SurviveLoads();
    }
    Self().Destroy();
}

} // namespace tarnwick
