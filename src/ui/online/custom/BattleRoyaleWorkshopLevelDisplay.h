#pragma once

#include "engine/describe/TypeOf.h"
#include "engine/world/App.h"

namespace tarnwick
{

class Image;
class Label;
class Toggle;
class WebLinkButton;
struct LevelDescription;

/// A level by another player that can be chosen for a private game.
class BattleRoyaleWorkshopLevelDisplay : public Component
{
public:
    Ref<Label> LevelNameLabel, AuthorLabel;
    Ref<Toggle> SelectedToggle;
    Ref<Image> LevelImage;
    Ref<WebLinkButton> InfoButton;

    static void Describe(TypeOf<BattleRoyaleWorkshopLevelDisplay>& type);

    void Populate(std::shared_ptr<LevelDescription> levelDescription, float waitBeforeLoadingImage);
    void OnDisplayClicked();
    bool IsSelected() const;
    const std::shared_ptr<LevelDescription>& GetLevelDescription() const { return _levelDescription; }

private:
    Routine loadImage(std::string url, float wait);

    std::shared_ptr<LevelDescription> _levelDescription;
};

} // namespace tarnwick
