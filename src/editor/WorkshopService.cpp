/*
 * Keeps one replaceable service per App, which starts as the base class that ignores requests, so
 * Current() has an object to return before Use() is called.
 */
#include "editor/WorkshopService.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
struct ChosenWorkshopService
{
    std::unique_ptr<WorkshopService> Service = std::make_unique<WorkshopService>();
};
} // namespace

WorkshopService& WorkshopService::Current() { return *App::Current().Kept<ChosenWorkshopService>().Service; }

void WorkshopService::Use(std::unique_ptr<WorkshopService> service)
{
    App::Current().Kept<ChosenWorkshopService>().Service = std::move(service);
}

} // namespace tarnwick
