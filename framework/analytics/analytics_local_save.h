#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "engine/records/value.h"

namespace vantrel {

class Preferences;

/// The offline queue of the analytics: batches of events that no server has taken yet. They lie among the
/// preferences, reach the disk with whatever is saved next, and are sent again, also in later runs. Read
/// again, all their values are texts.
class AnalyticsLocalSave {
public:
    struct LostBatch {
        Value::List events;
        std::string stored;  ///< their text, made once: with hundreds of them it costs a frame
    };
    using Batch = std::shared_ptr<LostBatch>;
    /// How many events are kept: whoever never has a connection shall not fill the disk. When there are more,
    /// popups and buttons go first, and then the oldest.
    static constexpr size_t MaxEvents = 500;

    /// `formerFile` is where older games kept what was left. Its events come along, and it goes.
    AnalyticsLocalSave(Preferences& preferences, const std::filesystem::path& formerFile);

    /// The batches, the oldest first.
    const std::vector<Batch>& LostBatches() const { return _lostBatches; }
    /// Gives none when there was nothing to keep.
    Batch SaveBatch(Value::List events);
    void DeleteBatch(const Batch& batch);

private:
    void Load();
    void TakeOver(const std::filesystem::path& formerFile);
    void Add(Value::List events);
    void MakeRoom();
    void Write();

    Preferences& _preferences;
    std::vector<Batch> _lostBatches;
};

}  // namespace vantrel
