#pragma once

#include <string>

#include "framework/core/base_service.h"

namespace vantrel {

/// The publisher counts how often levels begin and how they end. Numbers and names that the game does not
/// tell are -1 and empty.
class IProgressManager : public BaseService {
public:
    virtual void StartStage(int stageNumber, int levelNumber, const std::string& levelId) = 0;
    /// Reports that a level is complete. False when the publisher has not taken note of it.
    virtual bool CompleteStage(int levelSize, int score, int stageNumber, const std::string& levelId) = 0;
    virtual void FailStage(int score, int stageNumber, const std::string& levelId) = 0;
};

/// Stands in for the publisher: each report is a line in the log.
class LoggedProgress : public IProgressManager {
public:
    void StartStage(int stageNumber, int levelNumber, const std::string& levelId) override;
    bool CompleteStage(int levelSize, int score, int stageNumber, const std::string& levelId) override;
    void FailStage(int score, int stageNumber, const std::string& levelId) override;
};

}  // namespace vantrel
