/*
 * Runs work on a second thread whose OpenGL context shares textures and shaders with the one that
 * draws. Run queues the work; WorkUntilStopped does it piece by piece on the thread, or
 * WorkInFrame on the main loop when there is no thread. Start needs the drawing context to be
 * current, as the new one shares with it, and Stop joins the thread before it deletes the context
 * and its window.
 */
#include "engine/platform/graphics_worker.h"

#include <atomic>
#include <condition_variable>
#include <deque>
#include <future>
#include <mutex>
#include <thread>
#include <utility>

#include <SDL.h>

#include "engine/base/log.h"

namespace engine {

namespace {

using Work = std::function<void()>;

// The mutex guards `waiting` and, while the thread runs, `isStopping`. Start and Stop make and
// delete the window and the context; in between the thread uses them.
struct Worker {
    std::mutex mutex;
    std::condition_variable workArrived;
    std::deque<Work> waiting;
    bool isStopping = false;

    std::thread thread;
    std::atomic<bool> hasThread = false;
    SDL_Window* window = nullptr;  // never shown: a context needs one
    SDL_GLContext context = nullptr;

    bool OpenContext();
    Work Take();
    void DropWork();
    void WorkUntilStopped(std::promise<bool> hasContext);
};

Worker& TheWorker() {
    // Never destroyed: textures may outlive any order of ending.
    static Worker& worker = *new Worker;
    return worker;
}

// Textures and shaders belong to both contexts.
bool Worker::OpenContext() {
    SDL_Window* drawnWindow = SDL_GL_GetCurrentWindow();
    const SDL_GLContext drawn = SDL_GL_GetCurrentContext();
    window = SDL_CreateWindow("", 0, 0, 16, 16, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    // SDL shares with the context that is current at this moment, so the attribute is on for this
    // one creation and off again afterwards.
    SDL_GL_SetAttribute(SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 1);
    if (window) context = SDL_GL_CreateContext(window);
    SDL_GL_SetAttribute(SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 0);
    // Creating a context also makes it current. The caller needs its own back, and the worker's
    // thread can't take the new one while it is current here.
    SDL_GL_MakeCurrent(drawnWindow, drawn);
    return context != nullptr;
}

// None when there is nothing to do.
Work Worker::Take() {
    // The caller holds the mutex.
    if (waiting.empty()) return {};
    Work work = std::move(waiting.front());
    waiting.pop_front();
    return work;
}

void Worker::DropWork() {
    std::unique_lock lock(mutex);
    // The pieces are destroyed after the mutex is free, so what they hold may call Run while it
    // goes away.
    const auto dropped = std::exchange(waiting, {});
    lock.unlock();
}

void Worker::WorkUntilStopped(std::promise<bool> hasContext) {
    const bool isCurrent = SDL_GL_MakeCurrent(window, context) == 0;
    // Start waits for this answer, so it has to come before the return for a failure.
    hasContext.set_value(isCurrent);
    if (!isCurrent) return;
    std::unique_lock lock(mutex);
    while (true) {
        workArrived.wait(lock, [this] { return isStopping || !waiting.empty(); });
        // Stopping goes before waiting work, which is then dropped and not done.
        if (isStopping) break;
        Work work = Take();
        lock.unlock();
        try {
            work();
        } catch (...) { Log::CurrentException("Work beside the frames failed"); }
        // What the work holds is let go here, while the context is current and the mutex is free,
        // and not at the next piece.
        work = nullptr;
        lock.lock();
    }
    lock.unlock();
    DropWork();  // here, since it may hold things of this context
    SDL_GL_MakeCurrent(window, nullptr);
    SDL_TLSCleanup();  // which context the thread had; only threads of the library's own do that by themselves
}

}  // namespace

void GraphicsWorker::Start() {
    Worker& worker = TheWorker();
    // A second Start needs a Stop before it: assigning to a thread that was not joined ends the
    // program.
    worker.isStopping = false;
    if (worker.OpenContext()) {
        std::promise<bool> promise;
        auto hasContext = promise.get_future();
        worker.thread = std::thread(&Worker::WorkUntilStopped, &worker, std::move(promise));
        worker.hasThread = hasContext.get();
    }
    if (!worker.hasThread) Log::Info("Pictures come between frames, since there is no second context");
}

void GraphicsWorker::Stop() {
    Worker& worker = TheWorker();
    {
        // Set under the mutex, or the thread could miss it between its check and falling asleep.
        std::lock_guard lock(worker.mutex);
        worker.isStopping = true;
    }
    worker.workArrived.notify_all();
    worker.hasThread = false;
    if (worker.thread.joinable()) worker.thread.join();
    // For work that was queued without a thread, or after the thread had dropped its own.
    worker.DropWork();
    if (worker.context) SDL_GL_DeleteContext(std::exchange(worker.context, nullptr));
    if (worker.window) SDL_DestroyWindow(std::exchange(worker.window, nullptr));
}

void GraphicsWorker::Run(std::function<void()> work) {
    Worker& worker = TheWorker();
    {
        std::lock_guard lock(worker.mutex);
        worker.waiting.push_back(std::move(work));
    }
    worker.workArrived.notify_one();
}

bool GraphicsWorker::HasThread() { return TheWorker().hasThread; }

void GraphicsWorker::WorkInFrame() {
    Worker& worker = TheWorker();
    if (worker.hasThread) return;
    std::unique_lock lock(worker.mutex);
    // One piece for each call. It runs without the mutex, so it may queue more work itself.
    const Work work = worker.Take();
    lock.unlock();
    if (work) work();
}

}  // namespace engine
