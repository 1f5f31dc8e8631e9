#pragma once

#include "engine/base/Data.h"

#include <array>
#include <optional>

/// Decompresses gzip, zlib and CCZ data, which images and tile maps may be packed in. The result is null if the data
/// are damaged.
namespace cc::ZipUtils {

/// The key of encrypted CCZ files. A game must set it before it loads the first one.
extern std::optional<std::array<std::uint32_t, 4>> encryptedPvrKeyParts;

bool isCCZBuffer(std::span<const std::uint8_t> data);
bool isEncrypted(std::span<const std::uint8_t> ccz);
bool isGZipBuffer(std::span<const std::uint8_t> data);
Data inflateCCZBuffer(std::span<const std::uint8_t> data);

/// Decompresses gzip and zlib data. `hint` is the expected size of the result. Fails if that needs more memory than
/// `limit` or Picture::maxSize.
Data inflateMemoryWithHint(std::span<const std::uint8_t> data, std::ptrdiff_t hint, std::ptrdiff_t limit = PTRDIFF_MAX);
inline Data inflateMemory(std::span<const std::uint8_t> data) { return inflateMemoryWithHint(data, 256 * 1024); }

}
