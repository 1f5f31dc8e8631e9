#include "engine/3d/H3DUtils.h"

#include "engine/3d/H3D.h"
#include "engine/base/StringUtils.h"

#include <climits>
#include <filesystem>
#include <fstream>
#include <map>
#include <vector>

namespace {

std::map<int, std::string> resourcePaths;

constexpr const char* logHead = R"(<html>
<head>
<meta http-equiv="Content-Type" content="text/html; charset=utf-8" />
<title>H3D Log</title>
<style type="text/css">
body, html {
background: #000000;
width: 1000px;
font-family: Arial;
font-size: 16px;
color: #C0C0C0;
}
h1 {
color : #FFFFFF;
border-bottom : 1px dotted #888888;
}
pre {
font-family : arial;
margin : 0;
}
.box {
border : 1px dotted #818286;
padding : 5px;
margin: 5px;
width: 950px;
background-color : #292929;
}
.err {
color: #EE1100;
font-weight: bold
}
.warn {
color: #FFCC00;
font-weight: bold
}
.info {
color: #C0C0C0;
}
.debug {
color: #CCA0A0;
}
</style>
</head>

<body>
<h1>H3D Log</h1>
)";

std::string cleanPath(std::string_view path)
{
    path.remove_prefix(std::min(path.find_first_not_of(' '), path.size()));
    return std::string(path.substr(0, path.find_last_not_of("/\\ ") + 1));
}

/// Each folder ends in "/", or is empty for the current folder.
std::vector<std::string> splitFolders(std::string_view list)
{
    std::vector<std::string> folders;
    for (std::size_t start = 0; start <= list.size();) {
        const std::size_t end = std::min(list.find('|', start), list.size());
        const std::string folder = cleanPath(list.substr(start, end - start));
        folders.push_back(folder.empty() ? "" : folder + '/');
        start = end + 1;
    }
    return folders;
}

/// The content of the first file with this name. Empty if there is none.
std::string readFile(const std::vector<std::string>& folders, const std::string& name)
{
    for (const std::string& folder : folders) {
        std::error_code error;
        const auto size = std::filesystem::file_size(folder + name, error);
        if (error || size > INT_MAX) continue;
        std::string bytes(size, 0);
        if (std::ifstream(folder + name, std::ios::binary).read(bytes.data(), size)) return bytes;
    }
    return {};
}

/// Messages contain names from files, which must not be read as HTML.
std::string escaped(std::string_view text)
{
    std::string html;
    for (const char c : text) {
        if (c == '<') html += "&lt;";
        else if (c == '&') html += "&amp;";
        else html += c;
    }
    return html;
}

const char* styleOf(int level)
{
    switch (level) {
    case 1: return "err";
    case 2: return "warn";
    case 3: return "info";
    default: return "debug";
    }
}

}

const char* h3dutGetResourcePath(int type) { return resourcePaths[type].c_str(); }

void h3dutSetResourcePath(int type, const char* path) { resourcePaths[type] = cleanPath(path ? path : ""); }

bool h3dutLoadResourcesFromDisk(const char* contentDir)
{
    const auto folders = splitFolders(contentDir ? contentDir : "");
    bool isAllLoaded = true;
    while (const int res = h3dQueryUnloadedResource(0)) {
        const std::string bytes = readFile(folders, resourcePaths[h3dGetResType(res)] + '/' + h3dGetResName(res));
        isAllLoaded &= h3dLoadResource(res, bytes.data(), bytes.size());
    }
    return isAllLoaded;
}

bool h3dutDumpMessages()
{
    static std::ofstream file;
    if (!file.is_open()) {
        file.open("H3D_Log.html");
        if (!file) return false;
        file << logHead << "<h3>" << h3dGetVersionString() << "</h3>\n<div class=\"box\">\n<table>\n";
    }
    int level;
    float time;
    const auto takeMessage = [&] { return std::string(h3dGetMessage(&level, &time)); };
    for (std::string text = takeMessage(); !text.empty(); text = takeMessage())
        file << cc::StringUtils::format(
            "<tr>\n<td width=\"100\">%.3f</td>\n<td class=\"%s\"><pre>\n%s\n</pre></td>\n</tr>\n", time, styleOf(level),
            escaped(text).c_str());
    return bool(file.flush());
}
