#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class Image;
class WebPicture;

/// Shows a picture of the web. It is fetched when somebody can see it.
class WebImageLoader : public Component
{
public:
    /// Below this object: it is switched off while there is no picture.
    Ref<tarnwick::Image> Image;
    /// Seen until then; may be none.
    Ref<Object> LoadingSpinner;
    /// Gives the image the picture's shape, at the width, or height, that it has.
    bool ResizeToMatchWidth = false, ResizeToMatchHeight = false;

    static void Describe(TypeOf<WebImageLoader>& type);

    /// An empty address shows none.
    void LoadImage(const std::string& imageURL);

    void OnEnabled() override { Start(load()); }

private:
    Routine load();
    void hideOnError();

    std::string _imageURL;
    std::shared_ptr<const WebPicture> _picture;
};

} // namespace tarnwick
