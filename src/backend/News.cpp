#include "backend/BackendService.h"

namespace tarnwick
{

Node BackendService::getTitleData(const Asker&, const BackendRequest& request)
{
    Node answer = Node::MakeRecord();
    Node& data = answer.Add("Data", Node::MakeRecord());
    for (const std::string& key : request.Texts("Keys"))
        if (const auto found = _settings.TitleData.find(key); found != _settings.TitleData.end() && !data.Find(key))
            data.Add(key, found->second.Is(Node::Kind::Text) ? found->second : Node::Of(WriteJson(found->second)));
    return answer;
}

Node BackendService::getTitleNews(const Asker&, const BackendRequest& request)
{
    Node answer = Node::MakeRecord();
    Node& news = answer.Add("News", Node::MakeList());
    size_t left = request.Whole("Count", 0, 100);
    for (const BackendSettings::NewsItem& item : _settings.News)
    {
        if (left-- == 0)
            break;
        Node& record = news.Add(Node::MakeRecord());
        record.Add("Timestamp", Node::Of(item.Timestamp));
        record.Add("Title", Node::Of(item.Title));
        record.Add("Body", Node::Of(item.Body));
    }
    return answer;
}

Node BackendService::sendUserReport(const Asker& asker, const BackendRequest& request)
{
    limit(_limitsOfReports, asker.Address, Uptime()); // reports are kept until somebody deletes them
    _store.AddReport({.Reason = request.Text("reportId"),
                      .Description = request.Text("reportDescription", 20'000),
                      .Sender = asker.Player,
                      .SenderName = request.Text("senderNickname"),
                      .Target = request.Text("reportTargetPlayfabId"),
                      .TargetName = request.Text("reportTargetNickname")},
                     Now());
    return Node::MakeRecord();
}

Node BackendService::writePlayerEvent(const Asker& asker, const BackendRequest& request)
{
    limit(_limitsOfEvents, asker.Address, Uptime());
    const Node* body = request.Find("Body");
    const std::string text = body ? WriteJson(*body) : "{}";
    if (text.size() > 4000)
        throw BackendRefusal(400, "InvalidParams", "'Body' is too long");
    _store.AddEvent(asker.Player, request.Text("EventName"), text, Now());
    return Node::MakeRecord();
}

} // namespace tarnwick
