// Conveniences on top of H3D.h.
#pragma once

extern "C" {

// The folder of each type of resource, for h3dutLoadResourcesFromDisk.
const char* h3dutGetResourcePath(int type);
void h3dutSetResourcePath(int type, const char* path);

/// Loads all resources that have been added, from plain files, without search paths or decryption. `contentDir` may
/// list several folders, separated by "|". Returns false if any resource is missing or damaged.
bool h3dutLoadResourcesFromDisk(const char* contentDir);

/// Moves the messages of the log to "H3D_Log.html" in the current folder.
bool h3dutDumpMessages();
}
