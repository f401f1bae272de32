#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

struct BackendAnswer;
class Label;

/// One news item, as the backend sends it.
struct TitleNewsItem
{
    /// The date, the title, and the address that the item links to.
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

    /// Refreshes the texts, since the language may have changed.
    void OnEnabled() override;

private:
    std::string _newsURL;
    /// In days.
    int64_t _age = 0;
};

/// The latest news on the title screen. It is requested after every login.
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
