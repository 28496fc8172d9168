/*
 * Answers the game's questions about the machine from SDL, the system's files and `uname`, and
 * passes on requests such as opening a URL. Most methods ask anew at each call; what the object
 * itself keeps here is its places and the link that the game was launched with.
 */
#include "engine/device/device.h"

#include <SDL.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <fstream>
#include <memory>
#include <set>

#include "engine/base/log.h"
#include "engine/device/link_value.h"

namespace vantrel {

Device::Device(Places places, const std::vector<std::string>& arguments) : _places(std::move(places)) {
    for (const std::string& argument : arguments) {
        // The first deep link wins; later ones are ignored.
        if (_launchUrl.empty() && IsDeepLink(argument)) _launchUrl = argument;
    }
}

void Device::SetLaunchUrl(std::string url) {
    // The link is stored before the event is raised, so the listeners get the stored one.
    _launchUrl = std::move(url);
    OnLaunchUrl.Raise(_launchUrl);
}

std::string Device::Model() const {
    std::ifstream file("/sys/devices/virtual/dmi/id/product_name");
    std::string model;
    std::getline(file, model);
    // Also covers a file that can't be read, which leaves the text empty.
    return model.empty() ? "PC" : model;
}

std::string Device::OsVersion() const {
    utsname names{};
    uname(&names);
    return std::string(names.sysname) + " " + names.release;
}

std::string Device::OsType() const {
    const std::string system = OsVersion();
    // "Linux 6.1.0" gives "Linux".
    return system.substr(0, system.find(' '));
}

int Device::GetSystemMemorySize() const { return SDL_GetSystemRAM(); }
int Device::ProcessorCount() const { return SDL_GetCPUCount(); }

size_t Device::TotalAllocatedMemory() const {
    std::ifstream file("/proc/self/statm");
    size_t all = 0, resident = 0;
    // Both numbers count pages, and the second is what lies in memory: 1000 pages of 4096 bytes
    // give 4,096,000. Without the file the result is 0.
    file >> all >> resident;
    return resident * static_cast<size_t>(sysconf(_SC_PAGESIZE));
}

bool Device::OpenUrl(const std::string& url) const {
    // Only web and mail addresses reach the system, which would otherwise pick a program for any
    // scheme. The comparison minds upper and lower case.
    if (!url.starts_with("https://") && !url.starts_with("http://") && !url.starts_with("mailto:")) {
        LogWarning("URL refused: " + url);
        return false;
    }
    return SDL_OpenURL(url.c_str()) == 0;
}

void Device::Vibrate(int milliseconds) const {
    static std::set<int> told;  // one line for each length says it all
    // `insert` reports true only for a length that is new.
    if (told.insert(milliseconds).second)
        Log("[Device] vibrates for " + std::to_string(milliseconds) + " ms");
}

std::string Device::Clipboard() const {
    // SDL leaves this text to the caller, who must free it with `SDL_free`; the result is copied
    // before that happens.
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
    return text ? text.get() : "";
}

void Device::SetClipboard(const std::string& text) const { SDL_SetClipboardText(text.c_str()); }

void Device::KeepAwake(bool isAwake) const { isAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }

}  // namespace vantrel
