/*
 * Plays the steps of a frame in a fixed order, so that later steps can build on earlier ones: late
 * updates come after animations, and layout comes after late updates.
 */
#include "engine/app/frame.h"

#include <chrono>

#include "engine/animation/animations.h"
#include "engine/app/frame_diary.h"
#include "engine/audio/audio.h"
#include "engine/base/container.h"
#include "engine/base/main_thread.h"
#include "engine/base/routine.h"
#include "engine/base/task.h"
#include "engine/base/worker_pool.h"
#include "engine/graphics/texture.h"
#include "engine/input/touch_router.h"
#include "engine/net/web_request.h"
#include "engine/scene/drawable.h"
#include "engine/scene/layout.h"
#include "engine/scene/scene.h"
#include "engine/scene/world.h"

namespace engine {

static void AwaitWorkers() {
    const auto start = std::chrono::steady_clock::now();
    WorkerPool::WaitUntilIdle();
    FrameDiary::NoteWaiting(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
}

void Frame::BeforeDrawing(double seconds, Container& project) {
    Time::Advance(seconds);
    TouchRouter::Update();
    // Waiting before RunPosted lets what the workers have posted run in this same frame, whatever
    // the speed of the threads.
    if (WorkerPool::WorksInStep()) AwaitWorkers();
    MainThread::RunPosted();
    project.Update();
    Scenes::Update();
    World::Update();
    RoutineRunner::StepAll();
    TaskScheduler::WakeForFrame();
    Animations::Update();
    project.LateUpdate();
    Scenes::LateUpdate();
    World::LateUpdate();
    Canvas::FollowCameras();
    Layouts::Update();
    Texture::BringMissing();
    Audio::Update();
}

void Frame::AfterDrawing() {
    RoutineRunner::StepAtEndOfFrame();
    TaskScheduler::WakeForEndOfFrame();
    // Comes last, so that what was marked for destruction during the frame is still there for
    // drawing and for the end-of-frame work above.
    World::CarryOutDestructions();
}

void Frame::Step(double seconds, Container& project) {
    BeforeDrawing(seconds, project);
    AfterDrawing();
}

void Frame::EndAll() {
    // Web and workers stop first, so that they don't post more work after DropPosted.
    Web::Stop();
    WorkerPool::Stop();
    RoutineRunner::DropAll();
    Scenes::UnloadAll();
    // Once more, for routines that began while the scenes were unloading.
    RoutineRunner::DropAll();
    TaskScheduler::DropAll();
    MainThread::DropPosted();
    TouchRouter::Reset();
}

}  // namespace engine
