// Counts the heap allocations of a program. Only one of its files may include this header, because it replaces `new`.
#pragma once

#include <cstddef>
#include <cstdlib>
#include <new>

static thread_local std::size_t allocations = 0;

// If these were inlined, the compiler would warn of a mismatch between new and free.
[[gnu::noinline]] void* operator new(std::size_t size)
{
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    std::abort();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
