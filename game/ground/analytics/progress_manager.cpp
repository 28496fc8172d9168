/*
 * Writes each report to the log in the form of the call that made it: stage 3, level 12 and the id
 * "a" give `[Publisher] StartStage(3, 12, "a")`.
 */
#include "game/ground/analytics/progress_manager.h"

#include "framework/core/debugger.h"

namespace vantrel {

namespace {

void LogReport(const std::string& name, std::initializer_list<int> numbers, const std::string& levelId) {
    std::string report = "[Publisher] " + name + "(";
    // Each number brings its own comma, as the quoted id always follows.
    for (const int number : numbers) report += std::to_string(number) + ", ";
    Debugger::Log(report + '"' + levelId + "\")");
}

}  // namespace

void LoggedProgress::StartStage(int stageNumber, int levelNumber, const std::string& levelId) {
    LogReport("StartStage", {stageNumber, levelNumber}, levelId);
}

bool LoggedProgress::CompleteStage(int levelSize, int score, int stageNumber, const std::string& levelId) {
    LogReport("CompleteStage", {levelSize, score, stageNumber}, levelId);
    // A log line cannot be refused, so the level always counts as noted.
    return true;
}

void LoggedProgress::FailStage(int score, int stageNumber, const std::string& levelId) {
    LogReport("FailStage", {score, stageNumber}, levelId);
}

}  // namespace vantrel
