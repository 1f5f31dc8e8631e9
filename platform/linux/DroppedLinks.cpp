#include "platform/desktop/Native.h"

#include <SDL_syswm.h>

#include <memory>
#include <sstream>

namespace platform {

std::vector<std::string> takeDroppedLinks(const SDL_SysWMmsg& message)
{
    if (message.subsystem != SDL_SYSWM_X11 || message.msg.x11.event.type != SelectionNotify) return {};
    const XSelectionEvent& answer = message.msg.x11.event.xselection;
    if (answer.target != XInternAtom(answer.display, "text/uri-list", False)) return {};

    constexpr long mostWords = 16 * 1024;   // of four bytes
    Atom type;
    int format;
    unsigned long length, rest;
    unsigned char* bytes = nullptr;
    XGetWindowProperty(answer.display, answer.requestor, answer.property, 0, mostWords, False, AnyPropertyType, &type,
        &format, &length, &rest, &bytes);
    const std::unique_ptr<unsigned char, decltype(&XFree)> owner(bytes, XFree);
    if (!bytes || format != 8) return {};

    std::vector<std::string> links;
    std::istringstream lines(std::string(bytes, bytes + length));
    for (std::string line; std::getline(lines, line);) {
        if (line.ends_with('\r')) line.pop_back();
        if (!line.starts_with('#') && !line.starts_with("file:")) links.push_back(line);
    }
    return links;
}

}
