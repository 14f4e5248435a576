#include <exception>

#include "engine/app/frame.h"
#include "engine/app/main_loop.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"

using namespace engine;

int main(int count, char** words) {
    const auto options = RunOptions::Parse(count, words);
    if (!options) return 2;
    try {
        MainLoop loop(*options, "Tern Bay", "ternbay");
        Container project("the project");
        Scenes::SetProject(&project);
        project.Start();
        Scenes::Load("Scenes/" + (options->scene.empty() ? "SplashScene" : options->scene));
        const int exitCode = loop.Run(project);
        Frame::EndAll();
        Scenes::SetProject(nullptr);
        return exitCode;
    } catch (const std::exception& error) {
        Log::Exception("The game can't go on", error);
        return 1;
    }
}
