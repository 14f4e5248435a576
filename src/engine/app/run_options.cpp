/*
 * Turns the command line into a RunOptions, or prints what is wrong to stderr and gives nothing.
 * Parse goes through the words from left to right: switches that stand alone set their field at
 * once, and any other word takes the next one as its value and goes to Read, which converts it
 * with Number, ReadPicture or ReadSize where plain text won't do. A mistake is thrown as
 * WrongOption from wherever it is noticed and caught in Parse, so the first one ends the reading.
 * A repeated option replaces its earlier value, except that pictures add up.
 */
#include "engine/app/run_options.h"

#include <charconv>
#include <cstdio>
#include <map>

#include <fmt/format.h>

namespace engine {

namespace {

// Goes to stdout for --help and to stderr after a mistake. The text is kept by hand, so a new
// option needs a line here besides its branch in Parse or Read.
constexpr const char* k_help = R"(Options:
  --offscreen            no window and no sound: fixed steps of 1/60 s, as fast as the machine goes
  --for SECONDS          quit after so much game time
  --picture FILE@SECONDS write a picture (PNG) of that moment; may be given several times
  --touches FILE         play the touches and keys written in a file
  --data DIR             where the player's files lie
  --content DIR          play another package of the game than the built one
  --seed N               repeat the same chances
  --scene NAME           begin with a scene
  --level N              begin with a match-three level
  --auto-play            let the game make the moves
  --tutorials            with --level or --scene: teach a new player there
  --title                with --offscreen: wait on the title until somebody presses Play
  --debug                with the menu for people who test the game: F1, or the button on the left
  --suite NAME           play a test suite; without a window, the exit code tells whether it passed
  --suites               choose test suites on a screen
  --size WxH             size of the window or picture
  --stats FILE           write measurements as JSON
)";

// Not derived from std::exception: Parse catches exactly this type, and other exceptions pass
// through it.
struct WrongOption {
    std::string text;
};

// The whole text must be one number: "12a" stops at the "a" and is refused, and so are an empty
// text and anything below zero. std::from_chars ignores the locale, so "1.5" reads the same on
// every machine.
template <class T>
T Number(const std::string& option, std::string_view text) {
    T number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc{} || end != text.data() + text.size() || number < 0) {
        throw WrongOption{fmt::format("{} wants a number, not \"{}\"", option, text)};
    }
    return number;
}

RunOptions::Picture ReadPicture(const std::string& text) {
    const auto at = text.rfind('@');
    if (at == std::string::npos) throw WrongOption{"--picture wants FILE@SECONDS"};
    return {text.substr(0, at), Number<double>("--picture", std::string_view(text).substr(at + 1))};
}

// "1280x720" is split at the first x into 1280 and 720. With "1280x720x2" the second part is
// "720x2", which Number refuses.
void ReadSize(RunOptions& options, std::string_view text) {
    const auto by = text.find('x');
    if (by == std::string_view::npos) throw WrongOption{"--size wants WIDTHxHEIGHT"};
    options.width = Number<int>("--size", text.substr(0, by));
    options.height = Number<int>("--size", text.substr(by + 1));
    options.hasSize = true;
    if (options.width < 64 || options.height < 64) throw WrongOption{"--size wants at least 64x64"};
}

void Read(RunOptions& options, const std::string& option, const std::string& value) {
    if (option == "--for") options.seconds = Number<double>(option, value);
    else if (option == "--picture") options.pictures.push_back(ReadPicture(value));
    else if (option == "--touches") options.touches = value;
    else if (option == "--data") options.data = value;
    else if (option == "--content") options.content = value;
    else if (option == "--seed") options.seed = Number<std::uint64_t>(option, value);
    else if (option == "--scene") options.scene = value;
    else if (option == "--level") options.level = Number<int>(option, value);
    else if (option == "--size") ReadSize(options, value);
    else if (option == "--stats") options.stats = value;
    else if (option == "--suite") options.suite = value;
    else throw WrongOption{fmt::format("there is no option {}", option)};
}

}  // namespace

std::optional<RunOptions> RunOptions::Parse(int count, const char* const* words) {
    RunOptions options;
    try {
        for (int i = 1; i < count; ++i) {
            const std::string option = words[i];
            if (option == "--help") {
                fmt::print("{}", k_help);
                return RunOptions{.help = true};
            }
            if (option == "--tutorials") {
                options.tutorials = true;
                continue;
            }
            if (option == "--offscreen") {
                options.isOffscreen = true;
                continue;
            }
            if (option == "--debug") {
                options.debug = true;
                continue;
            }
            if (option == "--title") {
                options.title = true;
                continue;
            }
            if (option == "--suites") {
                options.suite.emplace();
                continue;
            }
            if (option == "--auto-play") {
                options.autoPlay = true;
                continue;
            }
            // The last word can't have a value. Whether such an option exists is only found out in
            // Read, so the message names both possibilities.
            if (i + 1 == count) throw WrongOption{fmt::format("{} wants a value, or does not exist", option)};
            // The next word is taken as it stands, even when it looks like an option: "--scene
            // --debug" asks for a scene named "--debug".
            Read(options, option, words[++i]);
        }
    } catch (const WrongOption& wrong) {
        fmt::print(stderr, "{}\n{}", wrong.text, k_help);
        return std::nullopt;
    }
    return options;
}

}  // namespace engine
