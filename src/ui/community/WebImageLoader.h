#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class Image;
class WebPicture;

/// Shows a picture from the web. The download starts once the element is visible.
class WebImageLoader : public Component
{
public:
    /// On a child of this object, which is inactive while there is no picture.
    Ref<tarnwick::Image> Image;
    /// Shown while the picture loads. Optional.
    Ref<Object> LoadingSpinner;
    /// Give the image the aspect ratio of the picture, keeping its width or its height.
    bool ResizeToMatchWidth = false, ResizeToMatchHeight = false;

    static void Describe(TypeOf<WebImageLoader>& type);

    /// An empty address clears the picture.
    void LoadImage(const std::string& imageURL);

    void OnEnabled() override { Start(load()); }

private:
    Routine load();
    void hideOnError();

    std::string _imageURL;
    std::shared_ptr<const WebPicture> _picture;
};

} // namespace tarnwick
