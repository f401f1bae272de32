#include "ui/mobile/AdNetwork.h"

#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
struct ChosenAdNetwork
{
    std::unique_ptr<AdNetwork> Network = std::make_unique<AdNetwork>();
};
} // namespace

AdNetwork& AdNetwork::Current() { return *App::Current().Kept<ChosenAdNetwork>().Network; }

void AdNetwork::Use(std::unique_ptr<AdNetwork> network)
{
    App::Current().Kept<ChosenAdNetwork>().Network = std::move(network);
}

} // namespace tarnwick
