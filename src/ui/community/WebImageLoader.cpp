/*
 * Gets a picture through the shared WebPicture and puts it on the Image once it is ready.
 * LoadImage stores the address and clears the display; the routine load then waits frame by frame.
 * If the component is inactive, OnEnabled starts load later from the stored address.
 */
#include "ui/community/WebImageLoader.h"
#include "engine/base/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rectangle.h"
#include "ui/community/WebPicture.h"

namespace tarnwick
{

void WebImageLoader::Describe(TypeOf<WebImageLoader>& type)
{
    using T = WebImageLoader;
    type.Field("Image", &T::Image);
    type.Field("LoadingSpinner", &T::LoadingSpinner);
    type.Field("ResizeToMatchWidth", &T::ResizeToMatchWidth);
    type.Field("ResizeToMatchHeight", &T::ResizeToMatchHeight);
}

void WebImageLoader::LoadImage(const std::string& imageURL)
{
    const std::string address = Trim(imageURL);
    // A repeat of the current address keeps the picture, whether loaded or still loading.
    if (address == _imageURL && !address.empty())
        return;
    _imageURL = address;
    _picture.reset();
    Image->Self().SetActive(false);
    // Ends a wait for the previous address, which would otherwise run alongside the new one.
    StopRoutines();
    if (IsActiveAndEnabled())
        Start(load());
}

Routine WebImageLoader::load()
{
    if (_imageURL.empty())
    {
        hideOnError();
        co_return;
    }
    if (!_picture)
        _picture = WebPicture::Of(_imageURL);
    if (LoadingSpinner)
        LoadingSpinner->SetActive(!_picture->IsOver());
    while (!_picture->IsOver())
        co_await NextFrame();
    const std::shared_ptr<Sprite> sprite = _picture->Sprite();
    if (!sprite)
    {
        hideOnError();
        co_return;
    }
    if (LoadingSpinner)
        LoadingSpinner->SetActive(false);
    Image->Sprite = sprite;
    Image->Self().SetActive(true);
    Rectangle& element = *Image->Frame();
    // A picture of 640 by 360 in an element 320 wide gets the height 320 * 360 / 640 = 180. If
    // both flags are set, the width is kept.
    if (ResizeToMatchWidth)
        element.SetHeight(element.Width() * sprite->Size.Y / sprite->Size.X);
    else if (ResizeToMatchHeight)
        element.SetWidth(element.Height() * sprite->Size.X / sprite->Size.Y);
}

void WebImageLoader::hideOnError()
{
    if (!LoadingSpinner)
        return;
    Image->Self().SetActive(false);
    LoadingSpinner->SetActive(false);
}

} // namespace tarnwick
