#pragma once

#include "app/startup/task_sequencer.h"
#include "core/probes/anr_buoy.h"

namespace Velmora::Core::Initialisation {

// Lets the report on a stall name the steps of the start-up that were running.
class TaskSequencerANRSource : public IANRSource {
public:
    explicit TaskSequencerANRSource(const TaskSequencer& taskSequencer) : m_taskSequencer(taskSequencer) {}
    std::string GetActivityString() override {
        std::string names;
        for (const SequencedTask& task : m_taskSequencer.GetProcessingTasks()) names += task.Name + ";";
        return names;
    }

private:
    const TaskSequencer& m_taskSequencer;
};

}  // namespace Velmora::Core::Initialisation
