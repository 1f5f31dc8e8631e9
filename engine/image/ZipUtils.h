#pragma once

#include "engine/base/Data.h"

#include <array>
#include <optional>

/// Unpacks the wrappers that pictures and maps come in. The result is null if they are damaged.
namespace cc::ZipUtils {

/// The key of encrypted CCZ files. A game that has some sets it before it reads the first of them.
extern std::optional<std::array<std::uint32_t, 4>> encryptedPvrKeyParts;

bool isCCZBuffer(std::span<const std::uint8_t> data);
bool isEncrypted(std::span<const std::uint8_t> ccz);
bool isGZipBuffer(std::span<const std::uint8_t> data);
Data inflateCCZBuffer(std::span<const std::uint8_t> data);

/// Takes gzip and zlib streams. The hint is the size that the result probably has. No more memory is taken for it than
/// the limit, or than the largest picture needs.
Data inflateMemoryWithHint(std::span<const std::uint8_t> data, std::ptrdiff_t hint, std::ptrdiff_t limit = PTRDIFF_MAX);
inline Data inflateMemory(std::span<const std::uint8_t> data) { return inflateMemoryWithHint(data, 256 * 1024); }

}
