#include "core/persistence/SaveFolder.h"
#include "engine/base/Files.h"
#include "engine/base/Worker.h"
#include "engine/world/App.h"
#include <algorithm>
#include <chrono>
#include <future>
#include <utility>

namespace tarnwick
{

namespace
{
/// Returns an error message, or an empty text on success. Thread-safe.
std::string write(const std::string& path, const std::string& text, bool withBackup)
{
    try
    {
        if (withBackup)
            Files::WriteTextWithBackup(path, text, path + ".bak");
        else
            Files::WriteText(path, text);
        return {};
    }
    catch (const std::runtime_error& error)
    {
        return error.what();
    }
}
} // namespace

struct SaveFolder::Batch
{
    struct File
    {
        LargeRecord Record;
        bool WithBackup = true;
        std::string Text, Error;
    };
    std::vector<File> All;
    std::future<void> End;

    /// Runs on the other thread.
    void Write()
    {
        Types types; // the App's own Types belong to its thread
        for (File& file : All)
            file.Text = std::exchange(file.Record.MakeText, nullptr)(types);
        for (File& file : All)
            if ((file.Error = write(file.Record.Path, file.Text, file.WithBackup)).empty())
                file.Text = std::string(); // freeing a large text takes a while, so do it on this thread
    }
};

SaveFolder::SaveFolder() = default;
SaveFolder::~SaveFolder() = default;
SaveFolder& SaveFolder::Get() { return App::Current().Kept<SaveFolder>(); }

void SaveFolder::fail(const std::string& error)
{
    if (!std::exchange(_hasFailed, true))
        TheLog().Warning("The game cannot save, and will try again: " + error);
}

void SaveFolder::TryToWrite(const std::string& path)
{
    const Record& record = Unwritten.at(path);
    if (const std::string error = write(path, record.Text, record.WantsBackup && !Recovered.contains(path));
        !error.empty())
        return fail(error);
    Recovered.erase(path);
    Unwritten.erase(path);
}

void SaveFolder::TryToWriteAll()
{
    for (auto next = Unwritten.begin(); next != Unwritten.end();)
        TryToWrite(std::string((next++)->first));
}

void SaveFolder::WriteSoon(std::vector<LargeRecord> records)
{
    WaitForAll();
    const auto batch = std::make_shared<Batch>();
    for (LargeRecord& record : records)
    {
        Unwritten.erase(record.Path);
        const bool withBackup = !Recovered.contains(record.Path);
        batch->All.push_back({.Record = std::move(record), .WithBackup = withBackup, .Text = {}, .Error = {}});
    }
    _leaving = batch;
    batch->End = Worker::Help([batch] { batch->Write(); });
}

bool SaveFolder::IsWriting()
{
    Look();
    return _leaving != nullptr;
}

void SaveFolder::WaitFor(const std::string& path)
{
    if (_leaving && std::ranges::any_of(_leaving->All, [&](const auto& file) { return file.Record.Path == path; }))
        WaitForAll();
}

void SaveFolder::WaitForAll()
{
    const std::shared_ptr<Batch> batch = std::exchange(_leaving, nullptr);
    if (!batch)
        return;
    batch->End.get();
    for (Batch::File& file : batch->All)
        if (file.Error.empty())
            Recovered.erase(file.Record.Path);
        else
        {
            Unwritten[file.Record.Path] = {std::move(file.Text), true};
            fail(file.Error);
        }
}

void SaveFolder::Look()
{
    if (_leaving && _leaving->End.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
        WaitForAll();
    if (!_leaving && Unwritten.empty())
        HasToldPlayer = _hasFailed = false;
}

} // namespace tarnwick
