#include "platform/linux/LinuxSystem.h"

#include "platform/desktop/Native.h"

#include <SDL.h>

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <fstream>
#include <random>

#include <fcntl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/sysinfo.h>
#include <sys/utsname.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace platform {

namespace {

std::string firstLine(const fs::path& file)
{
    std::string line;
    std::getline(std::ifstream(file), line);
    return line;
}

std::uint64_t residentPages()
{
    char text[64];   // the file begins with two numbers: all pages of the process, and those in memory
    const int file = open("/proc/self/statm", O_RDONLY | O_CLOEXEC);
    if (file < 0) return 0;
    char* const end = text + std::max<ssize_t>(read(file, text, sizeof text), 0);
    close(file);
    std::uint64_t pages = 0;
    if (const char* blank = std::find(text, end, ' '); blank != end) std::from_chars(blank + 1, end, pages);
    return pages;
}

bool leadsOutside(const ifaddrs& link)
{
    const bool hasAddress =
        link.ifa_addr && (link.ifa_addr->sa_family == AF_INET || link.ifa_addr->sa_family == AF_INET6);
    return hasAddress && (link.ifa_flags & IFF_RUNNING) && !(link.ifa_flags & IFF_LOOPBACK);
}

}

Memory Memory::now()
{
    Memory memory{.resident = residentPages() * getpagesize()};
    if (struct sysinfo machine; sysinfo(&machine) == 0) {
        memory.free = std::uint64_t(machine.freeram) * machine.mem_unit;
        memory.used = std::uint64_t(machine.totalram - machine.freeram) * machine.mem_unit;
    }
    return memory;
}

LinuxSystem::LinuxSystem(Platform& platform, fs::path batteries) : _platform(platform), _batteries(std::move(batteries))
{}

System::Identity LinuxSystem::identity() const
{
    utsname names{};
    uname(&names);
    const std::string product = firstLine("/sys/class/dmi/id/product_name");
    const std::string model = product.empty() ? names.machine : product;
    return {.deviceName = names.nodename,
        .systemName = names.sysname,
        .systemVersion = names.release,
        .model = model,
        .localizedModel = model,
        .machine = names.machine,
        .isModified = std::atoi(firstLine("/proc/sys/kernel/tainted").c_str()) != 0};
}

std::optional<System::Disk> LinuxSystem::disk() const
{
    std::error_code error;
    const fs::space_info space = fs::space(_platform.storage().documentsPath(), error);
    if (error) return std::nullopt;
    return Disk{space.capacity, space.available};
}

System::Screen LinuxSystem::screen() const
{
    const Surface& surface = _platform.surface();
    const float scale = surface.scale();
    return {surface.width() / scale, surface.height() / scale, scale, _platform.device().orientation()};
}

/// A network cable is reported as Wi-Fi. The technology of a modem is unknown, because the kernel doesn't report it.
System::Network LinuxSystem::network() const
{
    Network network;
    ifaddrs* links = nullptr;
    if (getifaddrs(&links) != 0) return network;
    for (const ifaddrs* link = links; link && network.route != Network::Route::wifi; link = link->ifa_next) {
        const bool isModem = std::string_view(link->ifa_name).starts_with("ww");
        if (leadsOutside(*link)) network.route = isModem ? Network::Route::cellular : Network::Route::wifi;
    }
    freeifaddrs(links);
    return network;
}

System::Battery LinuxSystem::battery() const
{
    std::error_code none;
    for (const fs::path& supply : fs::directory_iterator(_batteries, none)) {
        const bool isOfMouseOrSuch = firstLine(supply / "scope") == "Device";
        if (firstLine(supply / "type") != "Battery" || isOfMouseOrSuch) continue;

        Battery battery;
        const std::string status = firstLine(supply / "status");
        if (status == "Discharging") battery.state = Battery::State::unplugged;
        if (status == "Charging") battery.state = Battery::State::charging;
        if (status == "Full") battery.state = Battery::State::full;
        if (float percent; std::ifstream(supply / "capacity") >> percent) battery.level = percent / 100;
        return battery;
    }
    return {};
}

/// Lets the application show the alert, because a dialog of the desktop would block the game until it is closed.
void LinuxSystem::showAlert(const std::string& title, const std::string& message, const std::string& button)
{
    std::fprintf(stderr, "alert: %s: %s [%s]\n", title.c_str(), message.c_str(), button.c_str());
    if (onAlert) onAlert(title, message, button);
}

void LinuxSystem::keepScreenAwake()
{
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_DisableScreenSaver();
}

std::unique_ptr<System> makeSystem(Platform& platform) { return std::make_unique<LinuxSystem>(platform); }

std::string makeUUID()
{
    std::random_device random;
    std::string uuid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
    for (char& digit : uuid) {
        if (digit == 'x') digit = "0123456789ABCDEF"[random() % 16];
        if (digit == 'y') digit = "89AB"[random() % 4];
    }
    return uuid;
}

std::string describeTime(std::time_t time)
{
    std::tm parts;
    char text[64] = "";
    if (gmtime_r(&time, &parts)) std::strftime(text, sizeof text, "%F %T +0000", &parts);
    return text;
}

}
