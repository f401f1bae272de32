#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

struct BackendAnswer;
class Label;

/// What the backend says of one piece of news.
struct TitleNewsItem
{
    /// When; a title; and the address that it leads to.
    std::string Timestamp, Title, Body;

    static void Describe(TypeOf<TitleNewsItem>& type);
};

class EarlyAccessNewsButton : public Component
{
public:
    Ref<Label> TitleLabel, AgeLabel, FreshLabel;

    static void Describe(TypeOf<EarlyAccessNewsButton>& type);

    void Initialize(const TitleNewsItem& newsItem);
    void OnPointerDown();

    /// The language may be another one by now.
    void OnEnabled() override;

private:
    std::string _newsURL;
    /// In days.
    int64_t _age = 0;
};

/// The latest news on the title screen, asked for after every login.
class EarlyAccessNewsPanel : public Component
{
public:
    static constexpr int DaysFresh = 4;

    Ref<EarlyAccessNewsButton> ButtonTemplate;
    Ref<Object> NewsHolder;

    static void Describe(TypeOf<EarlyAccessNewsPanel>& type);

    void OnCreated() override;

private:
    void onLoginSuccess();
    Routine askForNews();
    void onNews(const BackendAnswer& answer);
};

} // namespace tarnwick
