#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/math.h"

namespace vantrel {

/// The machine that the game runs on, and what it can do besides pictures and sound.
class Device {
public:
    struct Places {
        std::filesystem::path data;     ///< what must last
        std::filesystem::path content;  ///< what came with the game; only read
    };

    Device(Places places, const std::vector<std::string>& arguments);

    std::string ApplicationVersion() const { return VANTREL_VERSION; }
    std::string ApplicationIdentifier() const { return "games.vantrel"; }
    const std::filesystem::path& DataFolder() const { return _places.data; }
    const std::filesystem::path& ContentFolder() const { return _places.content; }
    /// The link that opened the game, or was opened last while it runs; empty when there is none. `LinkValue`
    /// reads what it says.
    const std::string& LaunchUrl() const { return _launchUrl; }
    /// Takes a link that arrives while the game runs.
    void SetLaunchUrl(std::string url);
    std::string Model() const;
    std::string OsVersion() const;
    /// The system without its version.
    std::string OsType() const;
    int GetSystemMemorySize() const;
    int ProcessorCount() const;
    /// The memory of this process in bytes, as the system counts it.
    size_t TotalAllocatedMemory() const;

    /// Opens an address in another program. Only web and mail addresses; anything else is refused.
    bool OpenUrl(const std::string& url) const;
    /// Vibrates the device. Without a motor there is a line in the log.
    void Vibrate(int milliseconds) const;
    void SetClipboard(const std::string& text) const;
    std::string Clipboard() const;
    void KeepAwake(bool isAwake) const;

    Event<> OnLowMemory;
    Event<const std::string&> OnLaunchUrl;

private:
    const Places _places;
    std::string _launchUrl;
};

}  // namespace vantrel
