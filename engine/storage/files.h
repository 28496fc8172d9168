#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace vantrel {

/// Reads the whole file, or gives none when it can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

/// Whether anything bears that name. Only "no such file" means that there is nothing: what can't be read,
/// such as a link to a disk that isn't there yet, still belongs to somebody.
bool IsThere(const std::filesystem::path& path);

/// Writes a file atomically: first beside the old one, which a rename then replaces. A reader finds the old
/// text or the new one, but never a part, even after a crash. Once this has returned, the new one also
/// survives a power cut. Missing folders are made. False, with a line in the log, when it can't be done.
///
/// The old text is kept under `previous`, if a name is given.
bool WriteFile(const std::filesystem::path& path, std::string_view text,
               const std::filesystem::path& previous = {});

/// Writes a file in the same way. Unlike what a player keeps, everybody may read it: levels, and what a
/// server hands out.
bool WriteSharedFile(const std::filesystem::path& path, std::string_view text);

/// Makes a hard link to a file, in place of whatever bears that name. The file itself is never missing. On
/// file systems without hard links it is a copy.
bool KeepAs(const std::filesystem::path& path, const std::filesystem::path& name);

/// A name for what has to make room: "lock.aside", "lock.aside2" and so on. There are nine at most. The last
/// may be taken; the first ones are the most likely to hold what somebody misses.
std::filesystem::path NameAside(const std::filesystem::path& path, const std::string& ending);

/// The folder for what nobody needs for long. The one that the system names may be missing.
std::filesystem::path TemporaryFolder();

}  // namespace vantrel
