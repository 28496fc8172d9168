#include "apps/game/options.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <functional>
#include <map>

#include "engine/device/link_value.h"
#include "framework/core/enum_names.h"

namespace vantrel {

const char* const HelpText =
#include "apps/game/help.txt"
    ;

// What the help says of one option.
static std::string HelpOf(const std::string& option) {
    const std::string_view help = HelpText;
    const size_t place = help.find(option + " ");
    if (place == help.npos) return {};
    const size_t begin = help.rfind('\n', place) + 1;
    return std::string(help.substr(begin, help.find('\n', place) - begin));
}

static std::filesystem::path UsualDataFolder() {
    if (const char* folder = std::getenv("XDG_DATA_HOME"); folder && *folder)
        return std::filesystem::path(folder) / "vantrel";
    const char* home = std::getenv("HOME");
    return std::filesystem::path(home ? home : ".") / ".local/share/vantrel";
}

constexpr char DateFormat[] = "%Y-%m-%d %H:%M:%S";  // as the clock on the wall shows it

static std::optional<UtcTime> ReadDate(const std::string& text) {
    std::tm parts{};
    parts.tm_isdst = -1;  // whatever it is on that day
    const char* end = strptime(text.c_str(), DateFormat, &parts);
    if (!end || *end != '\0') return std::nullopt;
    return UtcTime(std::chrono::seconds(std::mktime(&parts)));
}

std::string WriteDate(UtcTime date) {
    // What has been saved may not lie in the future.
    const std::time_t seconds = std::chrono::ceil<std::chrono::seconds>(date).time_since_epoch().count();
    std::tm parts{};
    char text[32];
    return {text, std::strftime(text, sizeof text, DateFormat, localtime_r(&seconds, &parts))};
}

bool ReadOptions(std::vector<std::string> words, Options& options, std::string& error) {
    options.all = std::move(words);
    options.data = UsualDataFolder();
    const std::map<std::string, std::function<bool(const std::string&)>> withValue{
        {"--data", [&](const std::string& value) { return !(options.data = value).empty(); }},
        {"--content",
         [&](const std::string& value) { return std::filesystem::is_directory(options.content = value); }},
        {"--drive", [&](const std::string& value) { return !(options.drive = value).empty(); }},
        {"--picture", [&](const std::string& value) { return !(options.picture = value).empty(); }},
        {"--remind", [&](const std::string& value) { return !(options.remind = value).empty(); }},
        {"--view", [&](const std::string& value) { return !(options.view = value).empty(); }},
        {"--server",
         [&](const std::string& value) {
             // Without the last slash, since paths begin with one.
             options.server = value.substr(0, value.find_last_not_of('/') + 1);
             return !options.server.empty();
         }},
        {"--served",
         [&](const std::string& value) { return std::filesystem::is_regular_file(options.served = value); }},
        {"--trouble",
         [&](const std::string& value) {
             const auto trouble = EnumFromName<GameServer::Trouble>(value);
             options.trouble = trouble.value_or(GameServer::Trouble::None);
             return trouble.has_value();
         }},
        {"--social",
         [&](const std::string& value) {
             const auto answer = EnumFromName<SocialServer::Answer>(value);
             options.social = answer.value_or(SocialServer::Answer::Asked);
             return answer.has_value();
         }},
        {"--environment",
         [&](const std::string& value) {
             return (options.environment = EnumFromName<Environment>(value)).has_value();
         }},
        {"--date", [&](const std::string& value) { return (options.date = ReadDate(value)).has_value(); }},
        {"--seed",
         [&](const std::string& value) {
             char* end = nullptr;
             options.seed = std::strtoull(value.c_str(), &end, 10);
             return *end == '\0' && !value.empty();
         }},
        {"--size", [&](const std::string& value) {
             char* end = nullptr;
             options.size.x = static_cast<int>(std::strtol(value.c_str(), &end, 10));
             if (*end == 'x') options.size.y = static_cast<int>(std::strtol(end + 1, &end, 10));
             return *end == '\0' && options.size.x >= 100 && options.size.y >= 100;
         }}};
    for (size_t i = 0; i < options.all.size(); ++i) {
        const std::string& option = options.all[i];
        if (option == "--help" || option == "-h") {
            options.isHelpWanted = true;
        } else if (option == "--driven") {
            options.isDriven = true;
        } else if (option == "--impatient") {
            options.isImpatient = true;
        } else if (option == "--edit" || option == "--views") {
            const bool hasValue = i + 1 < options.all.size() && !options.all[i + 1].starts_with("--");
            (option == "--edit" ? options.edit : options.views) = hasValue ? options.all[++i] : "";
        } else if (option == "--") {
            // Everything behind "--" comes from a link that was clicked on, which anybody may have written.
            // So it can't be another option.
            const auto rest = options.all.begin() + static_cast<std::ptrdiff_t>(i);
            options.all.erase(std::remove_if(rest, options.all.end(), std::not_fn(IsDeepLink)),
                              options.all.end());
            break;
        } else if (IsDeepLink(option)) {
            continue;  // the game reads it later
        } else if (const auto found = withValue.find(option); found == withValue.end()) {
            error = "There is no option " + option + "; ./play --help names them.";
            return false;
        } else if (i + 1 == options.all.size() || !found->second(options.all[++i])) {
            error = "The option " + option + " needs a value that makes sense:\n" + HelpOf(option);
            return false;
        }
    }
    if (options.size == Vec2i{}) options.size = options.edit ? Vec2i{1400, 1000} : Vec2i{550, 1200};
    return true;
}

}  // namespace vantrel
